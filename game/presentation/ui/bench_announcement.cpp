// Counts the allocations of a message that is pushed again every frame to stay on the screen.
#include <cstdio>

#include "engine/core/json_fields.h"
#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"
#include "engine/testing/count_allocations.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "game/presentation/ui/announcement.h"

// Builds a line by hand, without a template or scene file, and pushes a message in each of 1000
// frames, first with the same text and then with two texts in turn.
int main() {
  BenchRun run;
  Ref<SceneObject> object = SceneObject::CreateRect("Line");
  object->Add<CanvasGroup>();
  Ref<Text> text = object->Add<Label>();
  // Whatever reference is asked for, the answer is this text, so the "." below resolves to it.
  JsonFields::Sources sources{
      .findObject = [&](const std::string&, const FieldType&) { return text.Get(); }};
  // The line has no _tips, so OnCreate needs _txtMain for its pulse and the field is filled in
  // this callback.
  Ref<Game::Announcement> line = object->Add<Game::Announcement>([&](Game::Announcement& made) {
    JsonFields::ReadText(R"({"_txtMain": "."})", JsonFields::Describing(made),
                         JsonFields::Unknown::Report, sources);
  });
  std::string messages[] = {"The snake wakes up in 3 seconds", "The snake wakes up in 2 seconds"};
  for (bool changes : {false, true}) {
    constexpr int kPushes = 1000;
    long made = 0;
    for (int i = 0; i < kPushes; ++i) {
      long before = allocationCount;
      line->PushMessage(messages[changes ? i % 2 : 0]);
      // The first eleven pushes are left out as a warm-up, and the frame's own allocations fall
      // outside the measured span.
      if (i > 10) made += allocationCount - before;
      FrameLoop::RunFrame(1.0 / 60);
    }
    std::printf("allocations per repeated push, %s text: %.3f\n", changes ? "another" : "the same",
                static_cast<double>(made) / kPushes);
  }
}
