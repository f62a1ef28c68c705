/*
 * Builds a developer window with ImGui and shows it as a CanvasPicture of the engine. Initialise
 * makes the context, the picture and the texture of letters, and without a context the panel can't
 * be shown. In each frame ShowPanel passes the input on, describes the window and lets Draw
 * translate ImGui's lists into vertices and batches. Buttons don't depend on the context, so they
 * can be added and pressed by name without it.
 */
#include "engine/ui/debug_panel.h"

#include <algorithm>
#include <vector>

#include <imgui.h>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/input/input.h"
#include "engine/render/canvas_drawing.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/ui/collider_lines.h"

namespace {

constexpr int64_t kAboveEverything = int64_t(1) << 60;

struct PanelButton {
  std::string name;
  std::function<void()> press;
};
struct Panel {
  bool isShown = false;
  Event<bool> shownChanged;
  std::vector<PanelButton> buttons;
  ImGuiContext* context = nullptr;
  std::unique_ptr<CanvasPicture> picture;
  Shared<Texture> letters;
  float frameMilliseconds = 0;
  bool showsColliders = false, showsParts = false;
};
RunStatic<Panel> s_panel;

// Drops colour tags from their opening bracket to the next closing one, and keeps other angle
// brackets as text.
std::string WithoutTags(const std::string& line) {
  std::string plain;
  bool inTag = false;
  for (size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '<' &&
        (line.compare(i, 7, "<color=") == 0 || line.compare(i, 8, "</color>") == 0))
      inTag = true;
    if (!inTag) plain += line[i];
    // Comes after the append, so that the closing bracket of a tag is dropped as well.
    if (line[i] == '>') inTag = false;
  }
  return plain;
}

void PressButton(const PanelButton& button) {
  // A std::exception from a button ends as a line in the log, so the window being described is
  // still finished properly.
  try {
    button.press();
  } catch (const std::exception& error) {
    Log::Error("debug button '" + button.name + "': " + error.what());
  }
}

void DescribePanel() {
  ImGui::SetNextWindowPos({12, 12}, ImGuiCond_FirstUseEver);
  ImGui::SetNextWindowSize({460, 420}, ImGuiCond_FirstUseEver);
  bool isOpen = true;
  if (ImGui::Begin("Developer", &isOpen)) {
    const DrawStatistics& cost = DrawStatistics::Last();
    ImGui::Text("%.1f ms a frame, drawing %.1f ms", static_cast<double>(s_panel->frameMilliseconds),
                cost.frameMilliseconds);
    ImGui::Text("%d draw calls, %d of canvases, %lld vertices", cost.drawCalls, cost.canvasCalls,
                static_cast<long long>(cost.vertices));
    ImGui::Checkbox("Colliders", &s_panel->showsColliders);
    ImGui::SameLine();
    ImGui::Checkbox("Parts of a frame", &s_panel->showsParts);
    if (s_panel->showsParts)
      for (const FrameLoop::PartTime& part : FrameLoop::PartTimes())
        if (part.milliseconds >= 0.1f)
          ImGui::Text("%5.1f ms  %.*s", static_cast<double>(part.milliseconds),
                      static_cast<int>(part.name.size()), part.name.data());
    ImGui::Separator();
    float right = ImGui::GetWindowPos().x + ImGui::GetWindowContentRegionMax().x;
    // Goes through a copy, since a pressed button may add or remove buttons and so move the list
    // during the loop.
    for (const PanelButton& button : std::vector<PanelButton>(s_panel->buttons)) {
      if (ImGui::Button(button.name.c_str())) PressButton(button);
      // The next button stays in this row only if more than 120 pixels are left beside this one.
      if (ImGui::GetItemRectMax().x + 120 < right) ImGui::SameLine();
    }
    ImGui::NewLine();
    ImGui::Separator();
    ImGui::BeginChild("log");
    for (const LogLine& line : Log::Last(40)) {
      ImVec4 color = line.level == LogLevel::Error     ? ImVec4(1, 0.45f, 0.4f, 1)
                     : line.level == LogLevel::Warning ? ImVec4(1, 0.85f, 0.4f, 1)
                                                       : ImVec4(0.9f, 0.9f, 0.9f, 1);
      ImGui::PushStyleColor(ImGuiCol_Text, color);
      // Passed as an argument and not as the format, so a percent sign in a log line is just text.
      ImGui::TextWrapped("%s", WithoutTags(line.text).c_str());
      ImGui::PopStyleColor();
    }
    ImGui::EndChild();
  }
  // ImGui wants this call even if Begin returned false, as for a collapsed window.
  ImGui::End();
  // Begin clears isOpen when the window's cross is clicked. Hiding waits until the window has
  // ended, so listeners don't run in the middle of it.
  if (!isOpen) DebugPanel::Hide();
}

void ReadInput() {
  ImGuiIO& io = ImGui::GetIO();
  Vec2 mouse = Input::MousePosition();
  io.DisplaySize = {static_cast<float>(Window::Width()), static_cast<float>(Window::Height())};
  // ImGui needs a time step above zero.
  io.DeltaTime = std::max(Clock::UnscaledDelta(), 1e-4f);
  // ImGui's rows count from the top: a mouse at 700 in a window 720 high is in row 20.
  io.MousePos = {mouse.x, io.DisplaySize.y - mouse.y};
  // A press that began in this frame counts even if the button is no longer held, so a very short
  // click isn't lost.
  io.MouseDown[0] = Input::IsHeld(MouseButton::Left) || Input::WentDown(MouseButton::Left);
  io.MouseWheel = Input::Wheel();
}

// Draws the panel like any canvas. Its rows count from the top.
void Draw() {
  const ImDrawData* data = ImGui::GetDrawData();
  CanvasPicture& picture = *s_panel->picture;
  picture.vertices.clear();
  picture.indices.clear();
  picture.batches.clear();
  float height = data->DisplaySize.y;
  for (int i = 0; i < data->CmdListsCount; ++i) {
    const ImDrawList& list = *data->CmdLists[i];
    // Each ImGui list counts its vertices and indices from 0. After 100 vertices of earlier lists,
    // its index 3 becomes 103.
    auto firstVertex = static_cast<uint32_t>(picture.vertices.size());
    int firstIndex = static_cast<int>(picture.indices.size());
    // Both y and v are turned over, v because MakeLetters stores the rows from the bottom up.
    for (const ImDrawVert& vertex : list.VtxBuffer)
      picture.vertices.push_back(
          {{vertex.pos.x, height - vertex.pos.y, 0}, {vertex.uv.x, 1 - vertex.uv.y}, vertex.col});
    for (ImDrawIdx index : list.IdxBuffer) picture.indices.push_back(firstVertex + index);
    for (const ImDrawCmd& command : list.CmdBuffer) {
      CanvasPicture::Batch batch;
      batch.firstIndex = firstIndex + static_cast<int>(command.IdxOffset);
      batch.indexCount = static_cast<int>(command.ElemCount);
      batch.texture = s_panel->letters;
      batch.clipped = true;
      // ClipRect holds left, top, right and bottom. A top of 100 and a bottom of 300 in a height
      // of 720 become 420 to 620.
      batch.clip = Rect::FromMinMax({command.ClipRect.x, height - command.ClipRect.w},
                                    {command.ClipRect.z, height - command.ClipRect.y});
      picture.batches.push_back(batch);
    }
  }
  picture.Changed();
}

// Raises the event only for a real change, and after storing it, so a listener that asks IsShown
// gets the new state.
void SetShown(bool shown) {
  if (!s_panel->context || s_panel->isShown == shown) return;
  s_panel->isShown = shown;
  s_panel->shownChanged.Raise(shown);
}

void ShowPanel() {
  if (!s_panel->context) return;
  if (Input::WentDown(KeyCode::F1)) SetShown(!s_panel->isShown);
  // Comes before the return, so that the picture also disappears once the panel is hidden.
  s_panel->picture->SetShown(s_panel->isShown);
  if (!s_panel->isShown) return;
  // Goes 5% of the way each frame to keep the number readable: from 10, a frame of 30 ms leads to
  // 11.
  s_panel->frameMilliseconds =
      Lerp(s_panel->frameMilliseconds, Clock::UnscaledDelta() * 1000, 0.05f);
  ImGui::SetCurrentContext(s_panel->context);
  ReadInput();
  ImGui::NewFrame();
  // The background list lies behind the window and can be filled only between NewFrame and Render.
  if (s_panel->showsColliders) DrawColliderLines(*ImGui::GetBackgroundDrawList());
  DescribePanel();
  ImGui::Render();
  Draw();
}

void MakeLetters() {
  ImGuiIO& io = ImGui::GetIO();
  unsigned char* pixels = nullptr;
  int width = 0, height = 0;
  io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
  std::vector<uint8_t> rows;
  size_t stride = static_cast<size_t>(width) * 4;
  // Copies the last row first: a height of 3 gives rows 2, 1, 0.
  for (int row = height - 1; row >= 0; --row)
    rows.insert(rows.end(), pixels + static_cast<size_t>(row) * stride,
                pixels + static_cast<size_t>(row + 1) * stride);
  Texture::Options options;
  options.mips = false;
  s_panel->letters = Shared<Texture>::Make();
  s_panel->letters->SetPixels(width, height, rows, options);
}

bool StartPanel() {
  FrameLoop::Add(FrameSlot::Layout, &ShowPanel, 100);
  return true;
}
void Stop() {
  if (!s_panel->context) return;
  s_panel->picture.reset();
  s_panel->letters.Reset();
  ImGui::DestroyContext(s_panel->context);
  s_panel->context = nullptr;
}
EngineModule s_panelModule(StartOrder::DebugPanel, "debug panel", &StartPanel, &Stop);

}  // namespace

bool DebugPanel::Initialise() {
  if (!Application::IsDeveloper()) return false;
  // A second call keeps the existing panel and still reports success.
  if (s_panel->context) return true;
  IMGUI_CHECKVERSION();
  s_panel->context = ImGui::CreateContext();
  ImGui::SetCurrentContext(s_panel->context);
  // Without a file name ImGui doesn't save the window's place and size to disk.
  ImGui::GetIO().IniFilename = nullptr;
  ImGui::GetStyle().WindowRounding = 8;
  ImGui::GetStyle().FrameRounding = 4;
  s_panel->picture = std::make_unique<CanvasPicture>(CanvasPicture::Place::Screen);
  s_panel->picture->SetOrder(kAboveEverything);
  // Reads the fonts of the current context, so that has to be set before.
  MakeLetters();
  return true;
}

void DebugPanel::Show() { SetShown(true); }
void DebugPanel::Hide() { SetShown(false); }
bool DebugPanel::IsShown() { return s_panel->isShown; }
Event<bool>& DebugPanel::ShownChanged() { return s_panel->shownChanged; }

void DebugPanel::AddButton(const std::string& name, std::function<void()> press) {
  // A name belongs to one button: adding it again replaces the old one and puts it last.
  RemoveButton(name);
  s_panel->buttons.push_back({name, std::move(press)});
}
void DebugPanel::RemoveButton(const std::string& name) {
  std::erase_if(s_panel->buttons, [&](const PanelButton& button) { return button.name == name; });
}

bool DebugPanel::Press(const std::string& name) {
  auto button = std::ranges::find(s_panel->buttons, name, &PanelButton::name);
  if (button == s_panel->buttons.end()) return false;
  // Pressed as a copy, since the call may remove the button and with it the function that is
  // running.
  PressButton(PanelButton(*button));
  return true;
}

bool DebugPanel::HasPointer() {
  if (!s_panel->isShown || !s_panel->context) return false;
  ImGui::SetCurrentContext(s_panel->context);
  // The answer dates from the last NewFrame, which took the mouse position from ReadInput.
  return ImGui::GetIO().WantCaptureMouse;
}
