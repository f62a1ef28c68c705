/*
 * Moves a new player through numbered steps, whose current number is kept in Data::TutorialPhase
 * and read back by Current. Begin waits for the text line, then EnterStep passes over steps that
 * are already satisfied and puts up an arrow and a sentence. After that, per-frame checks, money
 * changes and purchase notices advance the number, until Current gives End and Complete sets the
 * completed flag. The static entry points find the tutorial through s_tutorial, while place
 * markers and the text line register themselves in s_places and s_text when they are created.
 */
#include "game/paint/paint_tutorial.h"

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "engine/ui/scroll_view.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/field/field_expand.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/ink/ink_can.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/quest_focus_pointer.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/shell/shell_events.h"

namespace Game {

REGISTER_TYPE(PKB_Tutorial, "Game.PKB_Tutorial", Component);
REGISTER_TYPE(PKB_Tutorial_Phase, "Game.PKB_Tutorial_Phase", Component);
REGISTER_TYPE(PKB_Tutorial_Text, "Game.PKB_Tutorial_Text", Component);

using Data = Data_PaintKeyboard;
using Factory = Factory_PaintKeyboard;
using Step = PKB_Tutorial::Step;
using Location = PKB_Tutorial_Phase::Location;

namespace {

RunStatic<Ref<PKB_Tutorial>> s_tutorial;
RunStatic<Ref<PKB_Tutorial_Text>> s_text;
RunStatic<std::map<Location, Ref<Transform>>> s_places;

Location PlaceOf(Step step) {
  switch (step) {
    case Step::RefillInk: return Location::InkRefill;
    case Step::BuyPaint: return Location::PaintShop;
    case Step::BuyWorker: return Location::WorkerShop;
    case Step::BuyLand: return Location::ExpandLand;
    case Step::BuyUpgrade: return Location::Upgrade;
    default: return Location::Keyboard;
  }
}

std::string TextOf(Step step) {
  switch (step) {
    case Step::RefillInk: return GameConstants::MsgPkbTutorialRefillPaint();
    case Step::BuyPaint: return GameConstants::MsgPkbTutorialBuyPaint();
    case Step::BuyWorker: return GameConstants::MsgPkbTutorialBuyWorker();
    case Step::BuyLand: return GameConstants::MsgPkbTutorialBuyLand();
    case Step::BuyUpgrade: return GameConstants::MsgPkbTutorialBuyUpgrade();
    default: return {};
  }
}

Ref<PKB_Ink_Can> PlayersCan() {
  Ref<Character> character = GameStatic::PlayersCharacter();
  return character ? character->GetCached<PKB_Ink_Can>() : nullptr;
}

bool HasBought(Step step) {
  switch (step) {
    case Step::BuyPaint:
      // The default ink is left out, so having it unlocked doesn't count as a purchase.
      return std::ranges::any_of(Factory::Inks(), [](const Factory::Ink& ink) {
        return ink != Factory::DefaultInk() && ink->IsUnlocked();
      });
    case Step::BuyWorker: return Data::WorkerPurchaseCount().Value() > 0;
    case Step::BuyLand:
      return std::ranges::any_of(PKB_Field::All(), [](const Ref<PKB_Field>& field) {
        return Data::GetFieldUnlocked(field->UUID()).Value();
      });
    // Level 1 counts as nothing bought, which is why PriceOf asks for the upgrade price at 1.
    case Step::BuyUpgrade: return Data::WalkSpeedLevel().Value() > 1;
    default: return false;
  }
}

// The price of the first thing of the kind that a step asks for.
double PriceOf(Step step) {
  switch (step) {
    case Step::BuyPaint: {
      // Takes the first locked ink in the order of the list, not the cheapest. With none locked
      // the price is 0, so IsAboutMoney doesn't send the player off to earn.
      auto ink = std::ranges::find_if_not(Factory::Inks(), &PKB_Ink_Asset::IsUnlocked);
      return ink == Factory::Inks().end() ? 0 : (*ink)->UnlockPrice();
    }
    case Step::BuyWorker: return Factory::WorkerPrice(0);
    case Step::BuyLand: {
      // The land is found through its place marker, by searching upwards from it. Without a marker
      // or a land above it the price is 0.
      Ref<Transform> place = PKB_Tutorial_Phase::Get(Location::ExpandLand);
      Ref<PKB_Field_Expand> land = place ? place->GetInParents<PKB_Field_Expand>(true) : nullptr;
      return land ? land->Price() : 0;
    }
    case Step::BuyUpgrade: return Factory::WalkSpeedUpgradePrice(1);
    default: return 0;
  }
}

// The flag is tested as well as the reference because Complete sets it before the component is
// destroyed. From that moment the static queries answer as if there were no tutorial.
bool IsRunning() { return *s_tutorial && !Data::IsTutorialCompleted().Value(); }

}  // namespace

// ---- What other features ask

Step PKB_Tutorial::Current() {
  // A stored number outside 1 to 8 reads as End, so EnterStep then completes the tutorial instead
  // of acting on an unknown step.
  const int saved = Data::TutorialPhase().Value();
  const bool isKnown = saved >= 1 && saved < static_cast<int>(Step::End);
  return isKnown ? static_cast<Step>(saved) : Step::End;
}

float PKB_Tutorial::MoneyBoostMultiplier() {
  return IsRunning() ? (*s_tutorial)->_moneyBoostMultiplier : 1;
}
bool PKB_Tutorial::AreExpandLandsSuppressed() { return IsRunning() && Current() < Step::BuyLand; }

Ref<PKB_Tutorial> PKB_Tutorial::RunningAt(Step step) {
  return IsRunning() && Current() == step ? *s_tutorial : nullptr;
}

// ---- From step to step

void PKB_Tutorial::Describe(Fields& fields) {
  fields("_moneyBoostMultiplier", _moneyBoostMultiplier);
  fields("_step1Money", _step1Money);
  fields("_step3Money", _step3Money);
  fields("_step5Money", _step5Money);
  fields("_reachThreshold", _reachThreshold);
  fields("_arrowStartOffset", _arrowStartOffset);
  fields("_arrowEndOffset", _arrowEndOffset);
}

void PKB_Tutorial::OnCreate() {
  if (Data::IsTutorialCompleted().Value()) {
    Destroy(Ref<Component>(this));
    return;
  }
  *s_tutorial = this;
  // Worker purchases arrive over the event bus, unlike paint, land and upgrades, which come in
  // through the Notify methods.
  Parlex::StaticBus<Event_PKB_Worker_Buy>::Subscribe(this, &PKB_Tutorial::OnWorkerBuy);
  Locales::SelectedChanged().Add(this, &PKB_Tutorial::ShowText);
}

void PKB_Tutorial::OnStart() {
  // OnCreate turns away a tutorial that was completed earlier, and such a one must not listen for
  // money or begin.
  if (!IsRunning()) return;
  PKB_Upgrade::Money().OnValueChanged.Add(this, &PKB_Tutorial::OnMoneyChanged);
  Begin();
}

void PKB_Tutorial::OnDestroy() {
  // An instance that never registered, or was replaced by a newer one, must not clear the
  // reference or hide an arrow that isn't its own.
  if (*s_tutorial != this) return;
  *s_tutorial = nullptr;
  QuestTargetArrowGuide::Hide();
}

Task<> PKB_Tutorial::Begin() {
  // Show drops its text while no line is registered, so entering a step earlier would lose the
  // first sentence.
  co_await WaitUntil(&PKB_Tutorial_Text::IsReady);
  EnterStep();
}

// Whether the player has what the step asks for.
bool PKB_Tutorial::IsDone() const {
  // Ends the loop in EnterStep. PlaceOf maps End to the keyboard and its goal is 0, so without
  // this test any balance from 0 up would count as done and the number would keep rising.
  if (Current() == Step::End) return false;
  if (PlaceOf(Current()) == Location::Keyboard) return PKB_Upgrade::Money().Value() >= MoneyGoal();
  if (Current() != Step::RefillInk) return HasBought(Current());
  const Ref<PKB_Ink_Can> can = PlayersCan();
  return can && can->MissingAmount() <= 0;
}

// Can pass several steps at once. With 600 money and a full can, step 1 (goal 300) and step 2 are
// done, so it stops at step 3 if no ink has been bought.
void PKB_Tutorial::EnterStep() {
  while (IsDone()) Data::TutorialPhase().SetValue(Data::TutorialPhase().Value() + 1);
  // The answer of AreExpandLandsSuppressed depends on the step, so the fields are applied again
  // once the number has settled.
  PKB_Field::ApplyAll();
  if (Current() == Step::End) {
    Complete();
    return;
  }
  ShowArrow();
  ShowText();
}

// Advances without asking IsDone, for events that prove the step themselves. Buying paint with 600
// left goes from 3 to 4, and EnterStep goes on to 5 because the goal of 500 is already met.
void PKB_Tutorial::NextStep() {
  Data::TutorialPhase().SetValue(Data::TutorialPhase().Value() + 1);
  EnterStep();
}

void PKB_Tutorial::Complete() {
  // Has to come first: the calls below may lead back into this class, and ApplyAll should find the
  // tutorial no longer running.
  Data::IsTutorialCompleted().SetValue(true);
  QuestTargetArrowGuide::Hide();
  Quest_Focus_Pointer::StopFocus(false);
  PKB_Tutorial_Text::Hide();
  Parlex::StaticBus<Event_Tutorial_Completed>::Post();
  Destroy(Ref<Component>(this));
  PKB_Field::ApplyAll();
}

double PKB_Tutorial::MoneyGoal() const {
  switch (Current()) {
    case Step::PaintFirst: return _step1Money;
    case Step::PaintMore: return _step3Money;
    case Step::PaintMost: return _step5Money;
    default: return PriceOf(Current());
  }
}

bool PKB_Tutorial::IsAboutMoney() const {
  // A purchase step is about money too while its price is out of reach. At a price of 200, a
  // balance of 150 leads to the keys and 200 to the shop. RefillInk has a goal of 0, so it goes
  // straight to the tank.
  return PlaceOf(Current()) == Location::Keyboard || PKB_Upgrade::Money().Value() < MoneyGoal();
}

Location PKB_Tutorial::Destination() const {
  if (!IsAboutMoney()) return PlaceOf(Current());
  return _needsInk ? Location::InkRefill : Location::Keyboard;
}

void PKB_Tutorial::OnMoneyChanged(const double&) {
  if (!IsRunning()) return;
  if (IsDone())
    EnterStep();
  else
    ShowText();
}

void PKB_Tutorial::Bought(Step step) {
  // A purchase made ahead of its step is ignored here. HasBought finds it later, when EnterStep
  // gets to that step.
  Ref<PKB_Tutorial> tutorial = RunningAt(step);
  if (!tutorial) return;
  // Stopped before the next step is entered, since ShowText hides the line while the pointer is
  // focusing.
  Quest_Focus_Pointer::StopFocus(false);
  tutorial->NextStep();
}

// ---- What it shows

void PKB_Tutorial::ShowText() {
  if (!IsRunning()) return;
  // The hand that points at a button shows the same sentence.
  if (Quest_Focus_Pointer::IsFocusing()) return PKB_Tutorial_Text::Hide();
  auto amount = [](double value) { return Factory_Localize_Number::CompactRounded(value, 0); };
  if (Destination() == Location::Keyboard)
    PKB_Tutorial_Text::Show(GameConstants::MsgPkbTutorialPaintProgress(
        amount(PKB_Upgrade::Money().Value()), amount(MoneyGoal())));
  else
    PKB_Tutorial_Text::Show(TextOf(IsAboutMoney() ? Step::RefillInk : Current()));
}

void PKB_Tutorial::ShowArrow() {
  // Stored even if the arrow can't be placed, so OnUpdate doesn't take the same destination for a
  // new one on each frame.
  _shown = Destination();
  Ref<Character> character = GameStatic::PlayersCharacter();
  Ref<Transform> place = PKB_Tutorial_Phase::Get(_shown);
  if (!character || !place) return;
  GuideOptions options{.startOffset = _arrowStartOffset,
                       .endOffset = _arrowEndOffset,
                       .reachThreshold = _reachThreshold,
                       .localScale = 1,
                       .stopOnReach = _shown != Location::ExpandLand};
  // Arriving at the tank ends this step even if the can isn't full yet. OnUpdate also ends it as
  // soon as nothing is missing.
  if (Current() == Step::RefillInk) options.onReached = {this, &PKB_Tutorial::NextStep};
  QuestTargetArrowGuide::PointTo(&character->GetTransform(), place, options);
}

void PKB_Tutorial::WatchInk() {
  const Ref<PKB_Ink_Can> can = PlayersCan();
  // Switches on at empty and off only at full. For a can that holds 10, the flag is set at 0,
  // stays set at 4 while filling and clears at 10; draining back to 4 leaves it clear. Without
  // this memory the arrow would turn back to the keys at the first drop.
  if (can) _needsInk = can->MissingAmount() > 0 && (_needsInk || !can->HasInk());
}

// A player who turns away from a shop is led there again. Leading to the keys once is enough.
void PKB_Tutorial::OnUpdate() {
  if (!IsRunning() || !PKB_Tutorial_Text::IsReady()) return;
  WatchInk();
  if (IsDone()) {
    EnterStep();
  } else if (Destination() != _shown) {
    // Reached when money crosses the price in either direction or the ink need changes in the
    // middle of a step.
    ShowArrow();
    ShowText();
  } else if (_shown != Location::Keyboard && !QuestTargetArrowGuide::IsGuiding() &&
             !Quest_Focus_Pointer::IsFocusing()) {
    ShowArrow();
  }
}

// Frames an offer of a shop, with the hand on its button. Waits until the shop has opened, since
// the world would show through the frame.
// A button that can't be paid for is skipped, except in the last step, where seeing it is enough.
Task<> PKB_Tutorial::PointAt(Ref<UI_Button> button, Ref<ScrollView> list) {
  const Step step = Current();
  const Ref<Parlex::Popup> shop = button->GetInParents<Parlex::Popup>();
  const auto isOpen = [shop] { return !shop || shop->IsOpen(); };
  co_await WaitUntil(isOpen);
  // All of this can change during the wait: the button may be gone, the step over, or another
  // pointer up.
  if (!button || !RunningAt(step) || Quest_Focus_Pointer::IsFocusing()) co_return;
  // Tested before _hasShownInk is set, so an ink that is too expensive doesn't use up the single
  // showing.
  if (!button->Interactable() && step != Step::BuyUpgrade) co_return;
  // While the hand points at one ink, no other can be bought: once is enough.
  if (step == Step::BuyPaint && std::exchange(_hasShownInk, true)) co_return;

  const RectTransform& place = *button->GetRect();
  const Ref<RectTransform> offer = place.Parent()->Owner().GetRect();
  // The button's centre goes through world space because the hand offset is measured in the space
  // of the offer, its parent.
  const Vec3 middle = place.PointToWorld(Vec3(place.LocalRect().Center(), 0));
  const Vec2 corner = offer->Find("Close") ? Vec2(18, 20) : Vec2(0);  // a popup's X juts out
  QuestTargetArrowGuide::Hide();
  // The frame moves by half of corner, so the hand offset takes the same amount off again. With
  // corner (18, 20) and a button 40 right of and 30 below the offer's centre, the offset is (31,
  // -40). A click outside dismisses only when the button can't be pressed, or the player would
  // have no way on.
  Quest_Focus_Pointer::Focus({.uiTarget = offer,
                              .offsetPosition = corner * 0.5f,
                              .extendSize = corner,
                              .message = TextOf(step),
                              .handOffset = Vec2(offer->PointToLocal(middle)) -
                                            offer->LocalRect().Center() - corner * 0.5f,
                              .dismissOnClickFocusBox = false,
                              .dismissOnClickOutside = !button->Interactable(),
                              .onCompleted = {this, &PKB_Tutorial::OnPointerEnded}});
  ShowText();
  if (!list) co_return;
  list->SetEnabled(false);  // or it could be moved away from under the hand
  // Only the list is used after this wait, and it is tested again because it may have gone with
  // its shop.
  co_await WaitUntil([] { return !Quest_Focus_Pointer::IsFocusing(); });
  if (list) list->SetEnabled(true);
}

// The popup was closed. The last step is done even so.
void PKB_Tutorial::OnPointerEnded() {
  if (RunningAt(Step::BuyUpgrade))
    Complete();
  else
    ShowText();
}

// ---- In the shops

void PKB_Tutorial::NotifyPaintShopItemShown(const Ref<UI_Button>& button,
                                            const Ref<ScrollView>& list) {
  if (Ref<PKB_Tutorial> tutorial = RunningAt(Step::BuyPaint)) tutorial->PointAt(button, list);
}

void PKB_Tutorial::NotifyWorkerShopOpened(const Ref<UI_Button>& button) {
  if (Ref<PKB_Tutorial> tutorial = RunningAt(Step::BuyWorker)) tutorial->PointAt(button);
}
void PKB_Tutorial::NotifyUpgradeItemShown(PKB_Upgrade_Item_Type type,
                                          const Ref<UI_Button>& button) {
  Ref<PKB_Tutorial> tutorial = RunningAt(Step::BuyUpgrade);
  // Only walk speed counts, in line with what HasBought and PriceOf look at.
  if (tutorial && type == PKB_Upgrade_Item_Type::WalkSpeed) tutorial->PointAt(button);
}

void PKB_Tutorial::NotifyPaintBought() { Bought(Step::BuyPaint); }
void PKB_Tutorial::NotifyExpandBought() { Bought(Step::BuyLand); }
void PKB_Tutorial::NotifyUpgradeBought(PKB_Upgrade_Item_Type type) {
  if (type == PKB_Upgrade_Item_Type::WalkSpeed) Bought(Step::BuyUpgrade);
}

// ---- Places

Ref<Transform> PKB_Tutorial_Phase::Get(Location location) {
  auto place = s_places->find(location);
  return place == s_places->end() ? nullptr : place->second;
}

void PKB_Tutorial_Phase::Describe(Fields& fields) {
  fields("_phase", _phase);
  fields("_entry", _entry);
}
void PKB_Tutorial_Phase::OnCreate() {
  // emplace leaves an existing entry alone, so a second marker for the same location has no
  // effect.
  s_places->emplace(_phase, _entry ? _entry : Ref(&GetTransform()));
}
void PKB_Tutorial_Phase::OnDestroy() {
  // Erases only an entry that points to its own place, so removing a duplicate keeps the
  // registered one.
  if (Get(_phase) == (_entry ? _entry : Ref(&GetTransform()))) s_places->erase(_phase);
}

// ---- The line of text

void PKB_Tutorial_Text::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_text", _text);
}
void PKB_Tutorial_Text::OnCreate() {
  if (!_root) _root = &Owner();
  *s_text = this;
  // Hide works through s_text, so this instance has to be registered first.
  Hide();
}

bool PKB_Tutorial_Text::IsReady() { return static_cast<bool>(*s_text); }
void PKB_Tutorial_Text::Show(const std::string& text) {
  if (!IsReady()) return;
  if ((*s_text)->_text) (*s_text)->_text->SetContent(text);
  if ((*s_text)->_root) (*s_text)->_root->SetActive(true);
}
void PKB_Tutorial_Text::Hide() {
  if (IsReady() && (*s_text)->_root) (*s_text)->_root->SetActive(false);
}

}  // namespace Game
