/*
 * Sells workers and puts them into the scene. The shop raises the purchase count and then posts
 * Event_PKB_Worker_Buy; the manager answers by placing one more worker, while the shop's price and
 * the count text read the count again. Bought and bonus workers are kept in separate lists,
 * because a full reset switches off only the bought ones. At start both groups are rebuilt from
 * the stored purchase count and rebirth level, without the growing animation.
 */
#include "game/paint/worker/worker_manager.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/tween/tween_handle.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/ads/ads_helper.h"

namespace Game {

REGISTER_TYPE(PKB_Worker_Manager, "Game.PKB_Worker_Manager", MonoCached);
REGISTER_TYPE(PKB_Worker_Shop, "Game.PKB_Worker_Shop", Component);
REGISTER_TYPE(PKB_Worker_Count_Text, "Game.PKB_Worker_Count_Text", Component);

using Data = Data_PaintKeyboard;
using Factory = Factory_PaintKeyboard;
using Parlex::StaticBus;
using Parlex::UINotificationText;

// ---- All workers

void PKB_Worker_Manager::Describe(Fields& fields) {
  PKB_Upgrade_Zone::Describe(fields);
  fields("_spawnPoint", _spawnPoint);
  fields("_spawnScaleDuration", _spawnScaleDuration);
}

void PKB_Worker_Manager::OnCreate() {
  PKB_Upgrade_Zone::OnCreate();
  StaticBus<Event_PKB_Worker_Buy>::Subscribe(this, &PKB_Worker_Manager::OnWorkerBuy);
  StaticBus<Event_PKB_Rebirth>::Subscribe(this, &PKB_Worker_Manager::OnRebirth);
}

void PKB_Worker_Manager::OnStart() {
  // A damaged save may hold any number. Nobody has more workers than the shop sells, or a million
  // rebirths.
  constexpr int kMost = 500, kImpossible = 1'000'000;
  const int level = Data::RebirthLevel().Value();
  // A level outside 1 to 999,999 counts as 0, which also keeps the multiplication for the bonus
  // small. With a bonus of 2 per level, 30 rebirths give 60 workers, and 400 would give 800, cut
  // to 500.
  const int rebirths = level > 0 && level < kImpossible ? level : 0;
  const int limit = std::min(kMost, Factory::WorkerPurchaseLimit(rebirths));
  const int bonus = std::min(kMost, rebirths * Factory::RebirthWorkerBonusPerLevel());
  // A negative purchase count runs the loop zero times.
  for (int i = 0; i < std::min(limit, PKB_Worker_Shop::Owned()); ++i)
    Spawn(_purchasedWorkers, false);
  for (int i = 0; i < bonus; ++i) Spawn(_bonusWorkers, false);
}

void PKB_Worker_Manager::Spawn(Workers& workers, bool grows) {
  if (!Factory::WorkerPrefab()) return;
  Ref<SceneObject> worker = Clone(Factory::WorkerPrefab());
  workers.push_back(worker);
  PlaceAtStart(worker->GetTransform(), grows);
}

void PKB_Worker_Manager::PlaceAtStart(Transform& worker, bool grows) const {
  const Transform& start = _spawnPoint ? *_spawnPoint : GetTransform();
  worker.SetPositionAndRotation(start.Position(), start.Rotation());
  if (!grows) return;
  // Growth starts from nothing, and OutBack goes a little beyond full size before it settles at 1.
  worker.SetLocalScale(Vec3(0));
  Tween::Scale(worker, 1, _spawnScaleDuration).SetEase(Ease::OutBack);
}

void PKB_Worker_Manager::OnWorkerBuy(const Event_PKB_Worker_Buy*) {
  // A worker switched off by a full reset is used again before a new one is cloned, so hiring
  // after a reset does not pile up objects.
  for (const Ref<SceneObject>& worker : _purchasedWorkers) {
    if (!worker || worker->ActiveSelf()) continue;
    PlaceAtStart(worker->GetTransform(), true);
    worker->SetActive(true);
    return;
  }
  Spawn(_purchasedWorkers, true);
}

void PKB_Worker_Manager::OnRebirth(const Event_PKB_Rebirth* event) {
  if (event->fullReset)
    for (const Ref<SceneObject>& worker : _purchasedWorkers)
      if (worker) worker->SetActive(false);
  // These add to the bonus workers of earlier rebirths, which stay through a full reset.
  for (int i = 0; i < Factory::RebirthWorkerBonusPerLevel(); ++i) Spawn(_bonusWorkers, true);
}

// ---- The shop

void PKB_Worker_Shop::Describe(Fields& fields) {
  fields("_btnBuy", _btnBuy);
  fields("_txtPrice", _txtPrice);
  fields("_btnBuyByReward", _btnBuyByReward);
}

int PKB_Worker_Shop::Owned() { return Data::WorkerPurchaseCount().Value(); }
int PKB_Worker_Shop::Limit() { return Factory::WorkerPurchaseLimit(Data::RebirthLevel().Value()); }

void PKB_Worker_Shop::OnCreate() {
  if (_btnBuy) _btnBuy->OnClick.Add(this, &PKB_Worker_Shop::OnBuy);
  if (_btnBuyByReward) _btnBuyByReward->OnClick.Add(this, &PKB_Worker_Shop::OnBuyByReward);
  PKB_Upgrade::Money().OnValueChanged.Add(this, &PKB_Worker_Shop::OnMoneyChanged);
  StaticBus<Event_PKB_Worker_Buy>::Subscribe(this, &PKB_Worker_Shop::OnWorkerBuy);
}
void PKB_Worker_Shop::OnEnable() {
  ShowPrice();
  PKB_Tutorial::NotifyWorkerShopOpened(_btnBuy);
}

void PKB_Worker_Shop::ShowPrice() {
  if (_txtPrice)
    _txtPrice->SetContent(Factory_Localize_Number::Format(Factory::WorkerPrice(Owned()), 2));
  UpdateButton();
}
// With a full team the button can still be clicked: it then says what to do.
void PKB_Worker_Shop::UpdateButton() {
  // Both sides of the comparison can move: a change of money calls this directly, and a hire
  // reaches it through ShowPrice.
  if (_btnBuy)
    _btnBuy->SetInteractable(IsFull() ||
                             PKB_Upgrade::Money().Value() >= Factory::WorkerPrice(Owned()));
}

bool PKB_Worker_Shop::TellWhenFull() {
  if (IsFull()) UINotificationText::Push(GameConstants::MsgWorkerFullNeedRebirth());
  return IsFull();
}

void PKB_Worker_Shop::Hire() {
  // The count must rise before the event is posted, since the listeners read Owned() for the new
  // price and the text.
  Data::WorkerPurchaseCount().SetValue(Owned() + 1);
  StaticBus<Event_PKB_Worker_Buy>::Post({});
}

void PKB_Worker_Shop::OnBuy() {
  // The limit is checked before money is spent, and a failed TrySpend hires nobody.
  if (!TellWhenFull() && PKB_Upgrade::TrySpend(Factory::WorkerPrice(Owned()))) Hire();
}

void PKB_Worker_Shop::OnBuyByReward() {
  if (TellWhenFull()) return;
  // The limit is checked again after the ad, because the team may have filled up in the meantime.
  // The callback uses only static functions, so it does not depend on this shop still being there.
  AdsHelper::ShowRewarded(
      [](bool isEarned) {
        if (!isEarned)
          UINotificationText::Push(GameConstants::MsgWatchAdsFail());
        else if (!TellWhenFull())
          Hire();
      },
      AdsPlacement::PaintKeyboard_Worker_Buy_Rewarded);
}

// ---- How many there are

void PKB_Worker_Count_Text::OnCreate() {
  StaticBus<Event_PKB_Worker_Buy>::Subscribe(this, &PKB_Worker_Count_Text::OnWorkerBuy);
  StaticBus<Event_PKB_Rebirth>::Subscribe(this, &PKB_Worker_Count_Text::OnRebirth);
  // The text has to be built anew when the language changes, not only when a number does.
  Locales::SelectedChanged().Add(this, &PKB_Worker_Count_Text::Refresh);
}

void PKB_Worker_Count_Text::Refresh() {
  if (_text)
    _text->SetContent(
        GameConstants::MsgWorkerCount(PKB_Worker_Shop::Owned(), PKB_Worker_Shop::Limit()));
}

}  // namespace Game
