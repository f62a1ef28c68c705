/*
 * Sets up a running game with an event system and a canvas, and offers makers for the usual
 * elements. Each maker builds on MakeRect, which places the object, and then adds its component.
 */
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"

// A running game with an empty canvas, for tests of the UI. Places count from the lower left.
struct Stage {
  explicit Stage(TestGame::Setup setup = {}, Vec2 referenceSize = {0, 0}) : game(std::move(setup)) {
    SceneObject::Create("Events")->Add<EventSystem>();
    Ref<SceneObject> root = SceneObject::CreateRect("Canvas");
    canvas = root->Add<Canvas>([&](Canvas& made) { made.SetReferenceSize(referenceSize); });
  }

  Ref<SceneObject> MakeRect(const std::string& name, const Rect& place,
                            Transform* parent = nullptr) {
    Ref<SceneObject> object =
        SceneObject::CreateRect(name, parent ? parent : &canvas->GetTransform());
    RectTransform& rect = *object->GetRect();
    // With anchors and pivot in the lower left corner, the place's minimum can serve as the
    // position and its size as the size.
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetAnchoredPosition(place.Min());
    rect.SetSizeDelta(place.Size());
    return object;
  }
  Ref<Image> MakeImage(const std::string& name, const Rect& place, Transform* parent = nullptr) {
    return MakeRect(name, place, parent)->Add<Image>();
  }
  Ref<Button> MakeButton(const std::string& name, const Rect& place, Transform* parent = nullptr) {
    // The button sits on the same object as its image.
    return MakeImage(name, place, parent)->Owner().Add<Button>();
  }
  Ref<Label> MakeLabel(const std::string& text, const Rect& place, float size = 36,
                       Transform* parent = nullptr) {
    // The text is also the object's name.
    return MakeRect(text, place, parent)->Add<Label>([&](Label& label) {
      label.SetContent(text);
      label.SetFontSize(size);
    });
  }

  // Declared before the canvas, so it is destroyed after it: the reference is gone when the game
  // counts what is left.
  TestGame game;
  Ref<Canvas> canvas;
};
