/*
 * Holds the player's ink as an amount and draws it as a liquid level. After OnStart the amount
 * changes through Refill and Consume, and both end in SyncVisual, which passes amount / capacity
 * through PKB_Fill_Display to the materials of PKB_Paint_Can. Capacity is worked out from the
 * can's level at each call, so an upgrade counts at once.
 */
#include "game/paint/ink/ink_can.h"

#include "engine/core/type_registry.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"

namespace Game {

REGISTER_TYPE(PKB_Paint_Can, "Game.PKB_Paint_Can", Component);
REGISTER_TYPE(PKB_Ink_Can, "Game.PKB_Ink_Can", MonoCached);

// ---- The liquid

void PKB_Paint_Can::Describe(Fields& fields) {
  fields("_liquidRenderers", _liquidRenderers);
  fields("_minY", _minY);
  fields("_maxY", _maxY);
}

// Without a pattern the old texture stays in the material and only _UseTexture goes to 0.
void PKB_Paint_Can::SetColor(const Color& color, const Shared<Texture>& pattern) {
  static const int kBaseColor = ShaderProperty::Id("_BaseColor"),
                   kBaseTex = ShaderProperty::Id("_BaseTex"),
                   kUseTexture = ShaderProperty::Id("_UseTexture");
  for (const Ref<MeshRenderer>& renderer : _liquidRenderers) {
    Shared<Material> material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) continue;
    if (material->Has(kBaseColor)) material->SetColor(kBaseColor, color);
    if (pattern && material->Has(kBaseTex)) material->SetTexture(kBaseTex, pattern);
    if (material->Has(kUseTexture)) material->SetFloat(kUseTexture, pattern ? 1 : 0);
  }
}

void PKB_Paint_Can::SetFill(float ratio) {
  static const int kFillAmount = ShaderProperty::Id("_FillAmount");
  for (const Ref<MeshRenderer>& renderer : _liquidRenderers)
    if (Shared<Material> material = renderer ? renderer->OwnMaterial() : nullptr;
        material && material->Has(kFillAmount))
      material->SetFloat(kFillAmount, Lerp(_minY, _maxY, ratio));
}

// Compares with the ratio last drawn, not last passed in, so small changes add up: after 0.500,
// 0.503 is skipped and 0.506 is drawn. The start value of -1 lets even a first 0 through.
void PKB_Fill_Display::Show(const Ref<PKB_Paint_Can>& visual, float ratio) {
  if (!visual || std::abs(ratio - _lastSyncedRatio) < SyncThreshold) return;
  _lastSyncedRatio = ratio;
  visual->SetFill(ratio);
}

// ---- The can

void PKB_Ink_Can::OnCreate() {
  if (!_visual) _visual = GetInChildren<PKB_Paint_Can>(true);
}
void PKB_Ink_Can::OnStart() {
  _current = Capacity();
  SyncVisual();
}

float PKB_Ink_Can::Capacity() const {
  const Shared<PKB_Ink_Can_Asset>& config = Factory_PaintKeyboard::CanConfig();
  return config ? config->GetCapacity(Data_PaintKeyboard::CanLevel().Value()) : 100;
}

// With 90 of 100 in the can, Refill(25) adds and returns 10; the caller keeps the other 15.
float PKB_Ink_Can::Refill(float amount) {
  const float added = std::min(amount, MissingAmount());
  if (added <= 0) return 0;
  _current += added;
  SyncVisual();
  return added;
}

// With 150 held and a capacity of 100, Consume(1) leaves 99, not 149.
void PKB_Ink_Can::Consume(int amount) {
  if (amount <= 0) return;
  // After a rebirth the can may hold more than its new capacity.
  _current = std::max(0.0f, std::min(_current, Capacity()) - static_cast<float>(amount));
  SyncVisual();
}

void PKB_Ink_Can::SyncVisual() {
  _display.Show(_visual, Capacity() > 0 ? _current / Capacity() : 0);
}

}  // namespace Game
