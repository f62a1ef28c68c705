/*
 * Runs the stands of a world, from the shared list that ticks them to the popup that opens when a
 * player steps on one. A timed stand alternates between two phases: it advances the countdown kept
 * in its config, and when that ends an event opens the free seconds of each stand with that
 * config. The free seconds are counted by the stand itself and end by running out or by a claim.
 * Visibility follows the stock and is worked out at the start and after an unlock of the thing on
 * offer.
 */
#include "game/economy/shop/shop_stand.h"

#include <limits>

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/character/character.h"
#include "game/character/item/item_throw_linear.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/economy/shop/shop_stand_ui.h"
#include "game/economy/shop/shop_updater.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Shop_Stand, "Game.Shop_Stand", MonoCached, IGuarded)
    .Callable("Generate", &Shop_Stand::Generate)
    .Callable("Clear", &Shop_Stand::Clear);

using Parlex::StaticBus;

// ---- All stands

static RunStatic<std::vector<Ref<Shop_Stand>>> s_stands;
static RunStatic<Event<>> s_tick;

Event<>& Shop_Updater::Tick() { return *s_tick; }

void Shop_Updater::Register(const Ref<Shop_Stand>& stand) {
  // Registering twice has no effect, so a stand isn't ticked twice a frame.
  if (stand && std::ranges::find(*s_stands, stand) == s_stands->end()) s_stands->push_back(stand);
}

void Shop_Updater::Unregister(const Ref<Shop_Stand>& stand) { std::erase(*s_stands, stand); }

// Raises the general tick first, then drops references to destroyed stands, then ticks the others
// from the newest to the oldest.
void Shop_Updater::TickUpdate(float deltaSeconds) {
  Tick().Raise();
  std::erase_if(*s_stands, [](const Ref<Shop_Stand>& stand) { return !stand; });
  // Goes through a copy, because a stand's tick posts events, and stands that are created or
  // destroyed meanwhile change the list itself.
  for (const Ref<Shop_Stand>& stand : std::vector(s_stands->rbegin(), s_stands->rend()))
    stand->TickUpdate(deltaSeconds);
}

// ---- One stand

void Shop_Stand::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_renderer", _renderer);
  fields("_fx", _fx);
  fields("_viewPrefab", _viewPrefab);
  fields("_canvas", _canvas);
  fields("_txtTime", _txtTime);
  fields("_goTextFree", _goTextFree);
  fields("_config", _config);
  fields("_hideWhenOutOfStock", _hideWhenOutOfStock);
}

void Shop_Stand::OnCreate() {
  OptCollisionRegister::OnCreate();
  Shop_Updater::Register(this);
  StaticBus<Event_Item_Unlocked>::Subscribe(this, &Shop_Stand::OnItemUnlocked);
  StaticBus<Event_Character_Skin_Unlocked>::Subscribe(this, &Shop_Stand::OnSkinUnlocked);
  StaticBus<Event_Shop_Stand_Timeup>::Subscribe(this, &Shop_Stand::OnTimeup);
}

// Relies on the order of the enumerators: each type from RoundShield to Shuriken, both included,
// is taken for a pooled one. A type inserted between them would count as well.
static bool IsPooledThrowable(const Shared<Item_Asset>& item) {
  return item && item->Type() >= Item_Type::RoundShield && item->Type() <= Item_Type::Shuriken;
}

void Shop_Stand::OnStart() {
  UpdateActive();
  // Skins and pooled throwables get their model here. For other items this does nothing, and
  // Generate has to be called from elsewhere if a model is wanted.
  if (_config && (_config->Skin() || IsPooledThrowable(_config->Item()))) Generate();
}

void Shop_Stand::OnDestroy() { Shop_Updater::Unregister(this); }

void Shop_Stand::OnItemUnlocked(const Event_Item_Unlocked* event) {
  // The event tells of any item, so it is compared with the one on offer here.
  if (_config && _config->Type() == Shop_Stand_Type::Item && event->config == _config->Item())
    UpdateActive();
}
void Shop_Stand::OnSkinUnlocked(const Event_Character_Skin_Unlocked* event) {
  if (_config && _config->Type() == Shop_Stand_Type::Skin && event->config == _config->Skin())
    UpdateActive();
}

// ---- What it offers, and when

bool Shop_Stand::IsInStock() const {
  // A timed stand stays in stock even when its thing is claimed, since the offer comes round
  // again. Any other stand is out of stock once the player owns the thing, or if its config names
  // none.
  return _config && (_config->IsTimed() || (_config->HasOffer() && !_config->IsClaimed()));
}

// Switches the model, the effect and the countdown canvas only when their state differs from the
// cached one. The first call has no cache yet and so applies both states whatever they are.
void Shop_Stand::UpdateActive() {
  bool isInStock = IsInStock();
  bool isVisible = !_hideWhenOutOfStock || isInStock;
  // Being in stock implies that there is a config, so the right side is not reached with a null
  // one.
  bool isCanvasVisible = isInStock && _config->IsTimed();
  if (!_hasCachedActiveState || isVisible != _cachedVisible) {
    if (_renderer) _renderer->Owner().SetActive(isVisible);
    if (_fx) _fx->SetActive(isVisible);
    _cachedVisible = isVisible;
  }
  if (!_hasCachedActiveState || isCanvasVisible != _cachedCanvasVisible) {
    if (_canvas) _canvas->SetActive(isCanvasVisible);
    _cachedCanvasVisible = isCanvasVisible;
  }
  _hasCachedActiveState = true;
  // Going out of sight is final: the whole stand is destroyed, not just switched off, and
  // OnDestroy takes it from the list.
  if (!isVisible) Destroy(Ref<SceneObject>(&Owner()));
}

// The free seconds win over everything else. Otherwise a timed offer compares its elapsed time
// with the waiting time, so a waiting time of 0 makes it free at once, and an untimed one is free
// only by its unlock type.
bool Shop_Stand::IsFreeAvailable() const {
  if (_freeWithTimeUp) return true;
  if (!_config) return false;
  if (_config->IsTimed())
    return _config->FreeElapsedTime() >= static_cast<float>(_config->FreeWithTimeInSeconds());
  return _config->UnlockType() == Unlock_Type::Free;
}

// Gives 0 while it is free, and infinity for an offer sold for cups or ads. With 60 seconds to
// wait and 45 gone it gives 15.
float Shop_Stand::GetSecondsUntilNextFree() const {
  if (IsFreeAvailable()) return 0;
  if (!_config || !_config->IsTimed()) return std::numeric_limits<float>::infinity();
  return static_cast<float>(_config->FreeWithTimeInSeconds()) - _config->FreeElapsedTime();
}

float Shop_Stand::GetCurrentFreeWindowRemainingSeconds() const {
  if (!_freeWithTimeUp) return 0;
  // Never below 0, even when the last frame overshoots the end of the free seconds.
  return std::max(Factory_Config::ShopStandRefreshTimeInSeconds() - _freeWithTimeUpElapsedTime,
                  0.0f);
}

// One stand's tick ends the countdown, but stands that share the config all answer here, so they
// become free together.
void Shop_Stand::OnTimeup(const Event_Shop_Stand_Timeup* event) {
  if (!_config || event->config != _config) return;
  _freeWithTimeUpElapsedTime = 0;
  _freeWithTimeUp = true;
}

void Shop_Stand::StopClaimState() {
  _freeWithTimeUpElapsedTime = 0;
  _freeWithTimeUp = false;
}

void Shop_Stand::ShowTime(const std::string& text) {
  if (_txtTime) _txtTime->SetContent(text);
}

// A stand that is in its free seconds does not advance the shared countdown. The first tick after
// them does so again.
void Shop_Stand::TickUpdate(float deltaSeconds) {
  if (!_config || !_config->IsTimed()) return;
  if (_goTextFree) _goTextFree->SetActive(_freeWithTimeUp);
  if (_freeWithTimeUp) {
    _freeWithTimeUpElapsedTime += deltaSeconds;
    const float left = GetCurrentFreeWindowRemainingSeconds();
    // Rounding to the nearest second decides the wording too: 1.4 seconds left reads as the
    // singular "1 SECOND", 0.4 as "0 SECONDS".
    const long shown = std::lround(left);
    ShowTime(shown == 1 ? Factory_Localize::Get("FREE IN\n1 SECOND")
                        : Factory_Localize::Get("FREE IN\n{0} SECONDS", {shown}));
    if (left <= 0) StopClaimState();
  } else {
    // The event sets this stand's own flag as well, so its next tick takes the other branch.
    if (_config->Tick(deltaSeconds)) StaticBus<Event_Shop_Stand_Timeup>::Post({.config = _config});
    const long shown = std::lround(GetSecondsUntilNextFree());
    ShowTime(shown == 1 ? Factory_Localize::Get("CLAIM IN\n1 SECOND")
                        : Factory_Localize::Get("CLAIM IN\n{0} SECONDS", {shown}));
  }
}

void Shop_Stand::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer() || !_config || !_config->HasOffer()) return;
  // A second offer can't open over the first. A stand that has hidden itself doesn't react either.
  if (!IsVisibleForInteraction() || Shop_Stand_UI::HasInstance()) return;
  const Ref<CharacterKC>& controller = character->Controller();
  if (controller && controller->IsFlyCarpetEnabled()) return;  // a popup would waste its fuel
  GameStatic::Player()->OpenAtPlace([this] { OpenOffer(); });
}

void Shop_Stand::OpenOffer() {
  Ref<Parlex::Popup> popup = Parlex::PopupManager::Create(_viewPrefab);
  Ref<Shop_Stand_UI> view = popup ? popup->GetInChildren<Shop_Stand_UI>(true) : nullptr;
  // Without a popup, or without this view somewhere in it, there is nothing to fill in.
  if (!view) return;
  view->Init(this, _config);
  // Taking the free offer ends the free seconds of this stand. Others with the same config keep
  // their own flag and timer.
  view->EventClaimClick.Add(this, &Shop_Stand::StopClaimState);
}

// ---- Its model

void Shop_Stand::Clear() {
  if (_renderer) ExtensionsGameObject::DestroyChildrenImmediate(_renderer->Owner());
}

Ref<SceneObject> Shop_Stand::MakeSkin() const {
  if (!_config->Skin()) {
    Log::Warning("Shop_Stand: Skin config is null.", this);
    return {};
  }
  const Ref<SceneObject>& figure = _config->Skin()->ReferencePrefab();
  if (figure) return CloneObject(figure);
  Log::Warning("Shop_Stand: Cannot resolve skin prefab ReferencePrefab.", this);
  return {};
}

Ref<SceneObject> Shop_Stand::MakeItem() const {
  Ref<SceneObject> model = _config->Item() ? _config->Item()->Prefab() : nullptr;
  if (!model) {
    Log::Warning("Shop_Stand: Item config or prefab is missing.", this);
    return {};
  }
  // Ordinary items are cloned from their prefab. The pooled types are fetched from the pool that
  // the prefab's Item_Throw_Linear names, and without one no model is made.
  if (!IsPooledThrowable(_config->Item())) return CloneObject(model);
  Ref<Item_Throw_Linear> thrown = model->Get<Item_Throw_Linear>();
  if (thrown && thrown->Pool()) return &Parlex::PoolPrefabGlobal::Get(thrown->Pool())->Owner();
  Log::Error(
      "Shop_Stand: Item prefab is missing Item_Throw_Linear component or Pool reference for this "
      "item type.",
      this);
  return {};
}

// Clears first, so calling it again replaces the model instead of adding a second one. If no model
// can be made, the stand is left empty.
void Shop_Stand::Generate() {
  Clear();
  if (!_renderer || !_config) return;
  Ref<SceneObject> model = _config->Type() == Shop_Stand_Type::Skin ? MakeSkin() : MakeItem();
  if (!model) return;
  Transform& shown = model->GetTransform();
  shown.SetParent(_renderer.Get(), false);
  shown.SetLocalPosition({0, 0, 0});
  shown.SetLocalRotation({1, 0, 0, 0});
}

}  // namespace Game
