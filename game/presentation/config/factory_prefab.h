/*
 * Hands out the templates of common popups and overlays from one loaded asset, through static
 * getters.
 */
#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/scene_object.h"

namespace Game {

// Templates of popups and overlays that many features open.
class Factory_Prefab : public Parlex::ConfigAssetSingleton<Factory_Prefab> {
 public:
  // This is the template itself and not a new object, so a caller clones it before changing
  // anything, or later clones would carry the change.
  static Ref<SceneObject> UINotificationText() { return Loaded()._UINotificationText; }
  static Ref<SceneObject> RatingPopup() { return Loaded()._ratingPopup; }
  static Ref<SceneObject> DebugPopup() { return Loaded()._debugPopup; }
  static Ref<SceneObject> QuestFocusMsg() { return Loaded()._questFocusMsg; }
  static Ref<SceneObject> QuestFocusPointer() { return Loaded()._questFocusPointer; }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Prefab>;
  Ref<SceneObject> _UINotificationText, _ratingPopup, _debugPopup, _questFocusMsg,
      _questFocusPointer;
};

}  // namespace Game
