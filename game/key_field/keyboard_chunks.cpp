/*
 * Plans how to split a large grid, and passes fades between platforms that belong together. The
 * planner only computes rectangles. A linked fade waits until its field is baked, then takes one
 * of two ways: it registers its platforms with the field's chunk group, or it listens to the
 * field's own fade. Group and link both send fades through PassOn, each with its own guard flag.
 */
#include "game/key_field/keyboard_chunks.h"

#include "engine/core/type_registry.h"
#include "game/key_field/keyboard.h"
#include "game/obstacles/platform/platform_fade.h"

namespace Game {

REGISTER_TYPE(Keyboard_Chunk_Group, "Game.Keyboard_Chunk_Group", MonoCached);
REGISTER_TYPE(Keyboard_Linked_Fade, "Game.Keyboard_Linked_Fade", MonoCached);

namespace {

int CeilDivide(int number, int by) { return (number + by - 1) / by; }
int ChunkCountForBand(int length, int bandSize) {
  // At least 1, so a band size of 0 can't cause a division by zero.
  return CeilDivide(length, std::max(1, bandSize));
}

// Cuts a length into so many nearly equal pieces.
std::pair<int, int> Piece(int length, int count, int index) {
  // Each piece ends where the next one starts, so nothing is left out or covered twice. A length
  // of 10 in 3 pieces gives starts 0, 3, 6 and lengths 3, 3, 4.
  int start = length * index / count;
  return {start, length * (index + 1) / count - start};
}

// Fields linked to each other would pass a fade on for ever, so each ignores fades that come back
// while it passes one on.
void PassOn(bool& isNotifying, std::vector<Ref<PlatformFade>> fades, float fadeDuration = -1,
            float appearDelay = -1, float fadeInDuration = -1) {
  if (isNotifying) return;
  // The list came by value, so a fade that registers another platform can't disturb this loop.
  isNotifying = true;
  for (const Ref<PlatformFade>& fade : fades)
    if (fade) fade->TryFade(fadeDuration, appearDelay, fadeInDuration);
  isNotifying = false;
}

}  // namespace

std::vector<Keyboard_Chunk_Planner::Rect> Keyboard_Chunk_Planner::Plan(const IVec2& fieldSize,
                                                                       int most) {
  const int columns = fieldSize.x, rows = fieldSize.y;
  if (most <= 0 || columns <= 0 || rows <= 0) return {};
  int columnPieces = 1, rowPieces = 1;
  if (columns > most && rows > most) {
    // Neither side fits within the limit, so the grid is cut both ways into near squares. For 250
    // x 120 keys and at most 100, the side is 10, which gives 25 x 12 pieces.
    int side = std::max(1, static_cast<int>(std::sqrt(most)));
    columnPieces = CeilDivide(columns, side);
    rowPieces = CeilDivide(rows, side);
  } else if (columns * rows > most) {
    constexpr int kImpossible = std::numeric_limits<int>::max();
    // Here one cut direction is enough, and the one with fewer pieces wins. For 30 columns, 50
    // rows and at most 200 keys, rows would need 9 bands and columns 8, so columns are cut. A tie
    // cuts the rows.
    int rowBands = columns <= most ? ChunkCountForBand(rows, most / columns) : kImpossible;
    int columnBands = rows <= most ? ChunkCountForBand(columns, most / rows) : kImpossible;
    (columnBands < rowBands ? columnPieces : rowPieces) = std::min(columnBands, rowBands);
  }
  std::vector<Rect> plan;
  for (int i = 0; i < rowPieces; ++i)
    for (int j = 0; j < columnPieces; ++j) {
      auto [rowStart, rowCount] = Piece(rows, rowPieces, i);
      auto [columnStart, columnCount] = Piece(columns, columnPieces, j);
      plan.push_back({rowStart, columnStart, rowCount, columnCount});
    }
  return plan;
}

void Keyboard_Chunk_Group::Register(const Ref<PlatformFade>& fade) {
  if (fade && std::ranges::find(_memberFades, fade) == _memberFades.end())
    _memberFades.push_back(fade);
}

void Keyboard_Chunk_Group::NotifyFade(float fadeDuration, float appearDelay, float fadeInDuration) {
  PassOn(_isNotifying, _memberFades, fadeDuration, appearDelay, fadeInDuration);
}

void Keyboard_Linked_Fade::Describe(Fields& fields) {
  fields("_keyboard", _keyboard);
  fields("_linkedFades", _linkedFades);
}

void Keyboard_Linked_Fade::NotifyLinkedFades() { PassOn(_isNotifying, _linkedFades); }

void Keyboard_Linked_Fade::OnEnable() {
  if (!_keyboard) _keyboard = Get<Keyboard>();
  HookWhenBuilt(_cancel);
}

void Keyboard_Linked_Fade::OnDisable() {
  // Ends a wait that is still running, so a link disabled before its field is built doesn't
  // subscribe afterwards.
  _cancel.Cancel();
  if (_ownFade) _ownFade->OnFadeStarted.Remove(this, &Keyboard_Linked_Fade::NotifyLinkedFades);
  _ownFade = nullptr;
}

Task<> Keyboard_Linked_Fade::HookWhenBuilt(CancelToken token) {
  co_await WaitUntil([this] { return !_keyboard || _keyboard->IsRuntimeBaked(); }, token);
  // The wait also ends when there is no field, or when it has gone meanwhile.
  if (!_keyboard) co_return;
  if (Ref<Keyboard_Chunk_Group> group = _keyboard->Get<Keyboard_Chunk_Group>()) {
    for (const Ref<PlatformFade>& fade : _linkedFades) group->Register(fade);
  } else if ((_ownFade = _keyboard->Get<PlatformFade>())) {
    _ownFade->OnFadeStarted.Add(this, &Keyboard_Linked_Fade::NotifyLinkedFades);
  }
}

}  // namespace Game
