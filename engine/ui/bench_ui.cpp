// What a HUD costs when nothing, one label or everything in it has changed. Fails when an idle
// frame costs more than 1/20 of a full rebuild, or one changed label more than 1/10.
#include <algorithm>
#include <cstdio>
#include <functional>
#include <vector>

#include "engine/core/files.h"
#include "engine/scene/bench_run.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"
#include "engine/text/text.h"
#include "engine/text/text_layout.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/image.h"

namespace {

// The median of many runs, in microseconds.
double Measure(const std::function<void(int)>& prepare, const std::function<void()>& run) {
  std::vector<double> times;
  for (int i = 0; i < 300; ++i) {
    // Kept outside the stopwatch, so making the change isn't counted, only the frame that deals
    // with it.
    prepare(i);
    Stopwatch watch;
    run();
    times.push_back(watch.Seconds() * 1e6);
  }
  // A partial sort is enough to put the right value at index 150, and a few slow runs don't shift
  // it as they would a mean.
  std::ranges::nth_element(times, times.begin() + 150);
  return times[150];
}

Ref<SceneObject> MakeRect(int place, Transform& parent) {
  Ref<SceneObject> object = SceneObject::CreateRect("Element", &parent);
  // Twenty to a row in steps of 60 by 40. Place 37 is column 17 of row 1, so x = 17 * 60 - 600 =
  // 420 and y = 40 - 300 = -260.
  object->GetRect()->SetAnchoredPosition({place % 20 * 60 - 600, place / 20 * 40 - 300});
  object->GetRect()->SetSizeDelta({50, 30});
  return object;
}

}  // namespace

int main() {
  BenchRun engine;
  Files::SetContentFolder(std::string(KEYFIELD_SOURCE) + "/content");

  std::vector<Ref<Image>> images;
  std::vector<Ref<Label>> labels;
  {
    Ref<SceneObject> canvas = SceneObject::CreateRect("Hud");
    canvas->Add<Canvas>();
    for (int group = 0; group < 20; ++group) {
      Ref<SceneObject> panel = SceneObject::CreateRect("Panel", &canvas->GetTransform());
      for (int i = 0; i < 15; ++i)
        images.push_back(MakeRect(group * 15 + i, panel->GetTransform())->Add<Image>());
      for (int i = 0; i < 3; ++i)
        labels.push_back(MakeRect(group * 3 + i, panel->GetTransform())->Add<Label>());
    }
  }
  auto write = [&](size_t label, int number) {
    // Stays within 10 to 99, so the text keeps its length, yet differs from one run to the next.
    labels[label]->SetContent("Level " + std::to_string(number % 90 + 10) + " reward");
  };
  auto frame = [] { CanvasPass::Draw(); };
  for (size_t i = 0; i < labels.size(); ++i) write(i, 10);
  // Builds everything once up front, so that the first build doesn't fall into the idle
  // measurement.
  FrameLoop::RunFrame(0.01);

  double idle = Measure([](int) {}, frame);
  double one = Measure([&](int run) { write(7, run); }, frame);
  double all = Measure(
      [&](int run) {
        // Changes every label and image in each run; the fill alternates so that it too is new
        // each time.
        for (size_t i = 0; i < labels.size(); ++i) write(i, run + static_cast<int>(i));
        for (const Ref<Image>& image : images)
          image->SetFillAmount(run % 2 ? 0.5f : 1), image->MarkChanged();
      },
      frame);

  const std::string sentence =
      "The quick brown fox jumps over the lazy dog and runs on over the keys";
  double text = Measure([](int) {}, [&] { TextLayout::Make({sentence, Font::Default()}); });
  std::printf("nothing changed  %8.1f us\n", idle);
  std::printf("one label        %8.1f us\n", one);
  std::printf("everything       %8.1f us\n", all);
  std::printf("text layout      %8.1f ns a glyph\n",
              text * 1000 / static_cast<double>(sentence.size()));
  // Both limits are relative to the full rebuild, so they don't depend on the machine's speed.
  bool passes = idle <= all / 20 && one <= all / 10;
  std::printf(passes ? "passed\n" : "FAILED\n");
  return passes ? 0 : 1;
}
