/*
 * Shows what a spin has won and pays it out, without letting the prize depend on the animation.
 * Owe stores the win in Data_Jackpot; Show then picks the panel for cups, speed or things. The
 * panels call Pay with a share at a time, which lowers the stored debt and grants that part. They
 * close through Hide, which pays what is still owed. Owe must come before Show, because without a
 * debt Pay does nothing.
 */
#include "game/economy/jackpot/jackpot_result.h"

#include "base/ui/numbers/utils_number.h"
#include "base/ui/popup/back_key.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/input/haptics.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/shop/data_shop.h"
#include "game/key_field/zoomtile_key_asset.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/course_assets.h"
#include "game/speed_course/zoomtile_character.h"

namespace Game {

REGISTER_TYPE(Jackpot_Result, "Game.Jackpot_Result", Component);
REGISTER_TYPE(Jackpot_Result_Trophy, "Game.Jackpot_Result_Trophy", Component);
REGISTER_TYPE(Jackpot_Result_Speed, "Game.Jackpot_Result_Speed", Component);
REGISTER_TYPE(Jackpot_Result_Outfit, "Game.Jackpot_Result_Outfit", Component);

using Type = Jackpot_Reward_Type;

static const Curve kSoftly = Curve::EaseInOut(0, 0, 1, 1);

// ---- Paying

static double AmountOf(const Jackpot_Spin_Asset& reward, double times) {
  return UtilsNumber::ParseCompactNumber(reward.RewardValue()) * times;
}

// Pays the difference between two remainders. Cups and speed are paid in whole numbers: rounded
// shares would add up to a little less than what was won.
static void GrantReward(const Jackpot_Spin_Asset& reward, double owed, double left) {
  // 10 cups paid in quarters leave 10, 8, 5, 3 and 0 after rounding, so the shares are 2, 3, 2 and
  // 3: together 10 again.
  double amount = std::round(AmountOf(reward, owed)) - std::round(AmountOf(reward, left));
  switch (reward.RewardType()) {
    case Type::Trophy: {
      Parlex::DataValue<double>& cups = Data_Currency::Cup();
      return cups.SetValue(cups.Value() + amount);
    }
    case Type::Speed: return ZTL_Character::GrantSpeed(amount);
    case Type::Trail:
      // Cosmetics have no amount: any share unlocks the whole thing.
      if (reward.Trail()) reward.Trail()->Data().Unlock();
      return;
    case Type::Skin:
      if (reward.Skin()) reward.Skin()->UnlockOnly();
      return;
    case Type::Keycap:
      if (reward.Keycap()) reward.Keycap()->Unlock();
      return;
    case Type::ItemBoost:
      // A started unit gives a whole boost, so shares must be whole numbers: owed 3 and left 2
      // gives one, owed 3 and left 0 gives three.
      for (int i = 0; reward.ItemBoost() && i < owed - left; ++i)
        Data_Shop::BoostItemPurchased(*reward.ItemBoost());
  }
}

// Winning something owned gives nothing; a message says so.
static bool IsOwned(const Jackpot_Spin_Asset& reward) {
  return (reward.Trail() && reward.Trail()->IsUnlocked()) ||
         (reward.Skin() && reward.Skin()->IsUnlocked()) ||
         (reward.Keycap() && reward.Keycap()->IsUnlocked());
}

static std::string ReceivedText(const Jackpot_Spin_Asset& reward, double times) {
  std::string amount = Factory_Localize_Number::Format(AmountOf(reward, times), 2);
  std::string name = Factory_Localize::Get(reward.RewardDisplayValue());
  if (IsOwned(reward)) return GameConstants::MsgReceiveOwned(name);
  switch (reward.RewardType()) {
    case Type::Trophy: return GameConstants::MsgReceiveEntrophy(amount);
    case Type::Speed: return "+" + amount + " " + Factory_Localize::Get("DAILY_LOGIN_SPEED");
    case Type::Skin: return GameConstants::MsgReceiveBuff(name);
    default: return GameConstants::MsgReceiveWeapon(name);
  }
}

// Null when no symbol of the pool bears the owed name: nothing is owed, or the symbol has left the
// pool.
static Jackpot_Spin_Result::Symbol OwedReward() {
  const Factory_Jackpot::SymbolPool& pool = Factory_Jackpot::Pool();
  auto found = std::ranges::find_if(pool, [](const Jackpot_Spin_Result::Symbol& symbol) {
    return symbol && symbol->Name() == Data_Jackpot::OwedSymbol();
  });
  return found == pool.end() ? nullptr : *found;
}

void Jackpot_Result::Owe(const Jackpot_Spin_Result& result) {
  // Only one win can be stored, so an older debt is paid before it is overwritten.
  PayRest();
  if (result.IsWin()) Data_Jackpot::SetOwed(result.Reward()->Name(), result.ValueMultiplier());
}

void Jackpot_Result::Pay(double times) {
  Jackpot_Spin_Result::Symbol reward = OwedReward();
  if (!reward) return;
  double owed = Data_Jackpot::OwedTimes(), left = owed - times;
  if (left < 1e-6) left = 0;  // ten tenths are not quite one
  // Stored before the grant, so an interruption between them can't pay the same share twice. At 0
  // this also clears the symbol, and later calls return early.
  Data_Jackpot::SetOwed(reward->Name(), left);
  GrantReward(*reward, owed, left);
}

void Jackpot_Result::PayRest() {
  Jackpot_Spin_Result::Symbol reward = OwedReward();
  if (!reward) return;
  double times = Data_Jackpot::OwedTimes();
  // Written before the payment, since a new cosmetic would count as owned right after it.
  std::string text = ReceivedText(*reward, times);
  Pay(times);
  Parlex::UINotificationText::Push(text);
}

// ---- The panel

void Jackpot_Result::Describe(Fields& fields) {
  fields("_resultCup", _resultCup);
  fields("_resultOutfit", _resultOutfit);
  fields("_resultSpeed", _resultSpeed);
  fields("_autoHideDelay", _autoHideDelay);
}

// Replaces whatever was shown before. A result without a reward just closes the panel, and a
// forced outfit result sends even cups and speed to the panel for things.
void Jackpot_Result::Show(const Jackpot_Spin_Result& result, const std::vector<Vec3>& starts) {
  _cancelToken.Cancel();
  Jackpot_Spin_Result::Symbol reward = result.Reward();
  if (!reward) return Hide();
  bool isCups = reward->RewardType() == Type::Trophy, isSpeed = reward->RewardType() == Type::Speed;
  bool isThing = (!isCups && !isSpeed) || reward->IsForceOutfitResult();
  Ref<Jackpot_Result_Currency> pouring =
      isCups ? Ref<Jackpot_Result_Currency>(_resultCup) : _resultSpeed;
  Ref<Component> panel = isThing ? Ref<Component>(_resultOutfit) : pouring;
  if (!panel) return Hide();  // pays at once
  Owner().SetActive(true);
  ShowOnly(panel);
  // No timer here: this panel waits for its button or the back key.
  if (isThing) return _resultOutfit->Init(result);
  pouring->Init(result, starts);
  HideLater(_cancelToken);
}

// Null matches no panel that is set, and so switches all of them off.
void Jackpot_Result::ShowOnly(const Ref<Component>& shown) {
  for (const Ref<Component>& panel :
       std::initializer_list<Ref<Component>>{_resultCup, _resultSpeed, _resultOutfit})
    if (panel) panel->Owner().SetActive(panel == shown);
}

void Jackpot_Result::Hide() {
  _cancelToken.Cancel();
  // Pays what the icons haven't brought; those still flying then find nothing owed. When all
  // shares have landed, this does nothing and shows no message.
  PayRest();
  ShowOnly(nullptr);
  Owner().SetActive(false);
}

// In case nothing else closes it.
Task<> Jackpot_Result::HideLater(CancelToken token) {
  constexpr float REWARD_ANIMATION_FALLBACK_DELAY = 8;
  // A delay of 3 still waits 8 seconds, one of 12 waits 12. The next result or Hide cancels the
  // wait.
  co_await WaitSeconds(std::max(_autoHideDelay, REWARD_ANIMATION_FALLBACK_DELAY),
                       TaskClock::Unscaled, token);
  Hide();
}

// ---- Icons

FlyingIcon::FlyingIcon(const Shared<Sprite>& sprite, float size, const Vec3& start,
                       Transform& parent, const Ref<Image>& prefab) {
  Ref<Image> image = prefab ? Clone(prefab, {.parent = &parent})
                            : SceneObject::CreateRect("Flying icon", &parent)->Add<Image>();
  _object = &image->Owner();
  image->SetSprite(sprite);
  Rect().SetPosition(start);
  // A template brings its own size and settings; only a plain icon is set up here.
  if (prefab) return;
  image->SetKeepsAspect(true);
  // Otherwise the icon would catch taps meant for what lies below it.
  image->SetTakesHits(false);
  size > 0 ? Rect().SetSize(Vec2(size)) : image->SetNativeSize();
}

// ---- Cups and speed

void Jackpot_Result_Currency::Describe(Fields& fields) {
  fields("_iconSize", _iconSize);
  fields("_iconsPerItem", _iconsPerItem);
  fields("_fallDuration", _fallDuration);
  fields("_iconInterval", _iconInterval);
  fields("_flyDuration", _flyDuration);
  fields("_hideDelay", _hideDelay);
  fields("_bigWinFx", _bigWinFx);
}

void Jackpot_Result_Trophy::Describe(Fields& fields) {
  Jackpot_Result_Currency::Describe(fields);
  fields("_bar", _bar);
  // The fields have their own names in the data but fill members of the common base, so Pour and
  // Fly serve both cups and speed.
  fields("_cupTarget", _target);
  fields("_cupIconParent", _iconParent);
}

void Jackpot_Result_Speed::Describe(Fields& fields) {
  Jackpot_Result_Currency::Describe(fields);
  fields("_speedBarPrefab", _speedBarPrefab);
  fields("_speedBarParent", _speedBarParent);
  fields("_speedBarTarget", _target);
  fields("_speedIconPrefab", _iconPrefab);
  fields("_speedIconParent", _iconParent);
  fields("_fallFx", _fallFx);
  fields("_fallFxSpeed", _fallFxSpeed);
}

void Jackpot_Result_Speed::OnCreate() {
  if (_speedBarPrefab && _speedBarParent) {
    _bar = &Clone(_speedBarPrefab, {.parent = &*_speedBarParent})->Owner();
    // Fields left empty fall back to the cloned bar, so this has to follow the cloning.
    if (!_target) _target = &_bar->GetTransform();
    if (!_iconParent) _iconParent = &_bar->GetTransform();
  }
  if (!_iconPrefab) Log::Warning("[Jackpot] No template for speed icons: plain ones fly.", this);
  for (const Ref<ParticleSystem>& effect : _fallFx)
    if (effect) effect->Change().speed = _fallFxSpeed;
}

void Jackpot_Result_Currency::Init(const Jackpot_Spin_Result& result,
                                   const std::vector<Vec3>& starts) {
  _cancelToken.Cancel();
  // Hidden until the icons are about to fly, when Pour shows it.
  if (_bar) _bar->SetActive(false);
  if (_bigWinFx) _bigWinFx->SetActive(result.ValueMultiplier() > 2);
  // Without an amount no icon flies, and the timer in HideLater closes the panel.
  if (UtilsNumber::ParseCompactNumber(result.Reward()->RewardValue()) > 0)
    Pour(result, starts, _cancelToken);
}

// Takes result and starts by value: it goes on after Init has returned, when the caller's may be
// gone.
Task<> Jackpot_Result_Currency::Pour(Jackpot_Spin_Result result, std::vector<Vec3> starts,
                                     CancelToken token) {
  co_await WaitSeconds(_fallDuration, TaskClock::Unscaled, token);
  if (_bar) _bar->SetActive(true);
  std::vector<Task<>> flights;
  int reels = std::max(1, result.ValueMultiplier());
  for (int i = 0; i < reels * _iconsPerItem; ++i) {
    // With 10 icons per reel, icons 0 to 9 leave from the first start and 10 to 19 from the
    // second. There must be a start for each counted reel, or at() throws.
    Vec3 start = starts.at(static_cast<size_t>(i / _iconsPerItem));
    flights.push_back(Fly(result.Reward(), start, _iconInterval * static_cast<float>(i), token));
  }
  for (Task<>& flight : flights) co_await flight;
  co_await WaitSeconds(_hideDelay, TaskClock::Unscaled, token);
  GetInParents<Jackpot_Result>()->Hide();
}

Task<> Jackpot_Result_Currency::Fly(Jackpot_Spin_Result::Symbol reward, Vec3 start, float delay,
                                    CancelToken token) {
  if (reward->Thumbnail() && _target) {
    co_await WaitSeconds(delay, TaskClock::Unscaled, token);
    FlyingIcon icon(reward->Thumbnail(), _iconSize, start,
                    _iconParent ? *_iconParent : GetTransform(), _iconPrefab);
    Ref<RectTransform> rect(&icon.Rect());
    rect->SetLocalScale(Vec3(0));
    co_await WaitFor(Tween::Scale(rect, 1, 0.12f).SetEase(Ease::OutCubic).SetUnscaled(), token);
    co_await WaitFor(
        Tween::Move(rect, _target->Position(), _flyDuration).SetEase(kSoftly).SetUnscaled(), token);
  } else {
    Log::Warning("[Jackpot] Icons skipped: missing thumbnail or target.", this);
  }
  // Also reached when the flight was skipped. Pour sends this many icons for each reel, so the
  // shares add up to the multiplier: 20 icons of 1/10 pay 2.
  Jackpot_Result::Pay(1.0 / _iconsPerItem);
}

// ---- Things

void Jackpot_Result_Outfit::Describe(Fields& fields) {
  fields("_image", _image);
  fields("_txtQuantity", _txtQuantity);
  fields("_txtName", _txtName);
  fields("_btnAction", _btnAction);
  fields("_txtAction", _txtAction);
  fields("_fxRoot", _fxRoot);
  fields("_tabItem", _boosts.target);
  fields("_cupBar", _cups.bar);
  fields("_cupBarTarget", _cups.target);
  fields("_cupFlyIcon", _cups.icon);
  fields("_speedBar", _speed.bar);
  fields("_speedBarTarget", _speed.target);
  fields("_speedFlyIcon", _speed.icon);
  fields("_textStartOffset", _textStartOffset);
  fields("_textDropDuration", _textDropDuration);
  fields("_startAnchoredPosition", _startAnchoredPosition);
  fields("_jumpHeight", _jumpHeight);
  fields("_riseDuration", _riseDuration);
  fields("_fallDuration", _fallDuration);
  fields("_startScale", _startScale);
  fields("_peakScale", _peakScale);
  fields("_boostFlyInterval", _boostFlyInterval);
  fields("_forcedCurrencyFlyCount", _forcedCurrencyFlyCount);
  fields("_forcedCurrencyFlyIconSize", _forcedCurrencyFlyIconSize);
}

void Jackpot_Result_Outfit::OnCreate() {
  // Read before the first entrance moves them, as each entrance must end at the same places.
  _imageRest = _image->GetRect()->AnchoredPosition();
  _nameRest = _txtName->GetRect()->AnchoredPosition();
  _btnAction->OnClick.Add(this, &Jackpot_Result_Outfit::Act);
}

void Jackpot_Result_Outfit::OnDisable() {
  // Stops the flights of a closed panel; the back key is given up as well.
  _cancelToken.Cancel();
  Parlex::BackKey::Leave(*this);
}

// Cosmetics are owned at once; boosts, cups and speed are fetched with the button.
bool Jackpot_Result_Outfit::IsClaimed() const {
  return _reward->RewardType() == Type::ItemBoost || _reward->IsForceOutfitResult();
}

static bool IsOn(const Jackpot_Spin_Asset& reward) {
  return (reward.Trail() && reward.Trail()->IsEquipped()) ||
         (reward.Skin() && reward.Skin()->IsEquipped()) ||
         (reward.Keycap() && reward.Keycap()->IsEquipped());
}

// A weaker trail is only collected: with it each step would be worth less.
bool Jackpot_Result_Outfit::KeepsEquipped() const {
  return IsOn(*_reward) || (_reward->Trail() && _reward->Trail()->IsWeakerThanEquipped());
}

void Jackpot_Result_Outfit::Init(const Jackpot_Spin_Result& result) {
  _cancelToken.Cancel();
  _reward = result.Reward();
  _rewardCount = std::max(1, result.ValueMultiplier());
  bool isBoost = _reward->RewardType() == Type::ItemBoost;
  for (const Ref<SceneObject>& bar : {_cups.bar, _speed.bar})
    if (bar) bar->SetActive(false);
  if (_boosts.target) _boosts.target->Owner().SetActive(isBoost);
  _txtQuantity->Owner().SetActive(isBoost);
  _txtQuantity->SetContent("x" + std::to_string(_rewardCount));
  _image->Owner().SetActive(true);
  // Large, the small portrait of a skin would end at its chest.
  _image->SetSprite(_reward->Skin() ? _reward->Skin()->Thumbnail() : _reward->Thumbnail());
  std::string name = Factory_Localize::Get(_reward->RewardDisplayValue());
  if (_reward->Keycap()) name = Factory_Localize::Get("{0} Keycap", {name});
  // Asked before Pay below, which would make every new cosmetic read as owned.
  _txtName->SetContent(IsOwned(*_reward) ? GameConstants::MsgReceiveOwned(name)
                                         : Utf8::ToUpper(name));
  const char* action = KeepsEquipped() ? LocalizeKey::ButtonContinue : LocalizeKey::EquipNow;
  _txtAction->SetContent(Factory_Localize::Get(IsClaimed() ? "DAILY_LOGIN_CLAIM" : action));
  _btnAction->SetInteractable(true);
  if (_fxRoot) _fxRoot->SetActive(_reward->Ranking() >= Ranking_Type::Mythical);
  // The unlock doesn't wait for the button, so closing the panel can't lose it, and nothing is
  // left for Hide to pay.
  if (!IsClaimed()) Jackpot_Result::Pay(_rewardCount);
  PlayEntrance();
  // The back key also claims the prize, but doesn't put it on.
  Parlex::BackKey::Take(*this, [this] {
    // During the entrance the key is held but does nothing.
    if (!_entrance.IsAlive()) GetInParents<Jackpot_Result>()->Hide();
  });
}

void Jackpot_Result_Outfit::PlayEntrance() {
  _entrance.Kill();
  Ref<RectTransform> name = _txtName->GetRect(), image = _image->GetRect();
  float duration = _riseDuration + _fallDuration;
  name->SetAnchoredPosition(_nameRest + _textStartOffset);
  image->SetAnchoredPosition(_startAnchoredPosition);
  image->SetLocalScale(Vec3(_startScale));
  // The jump wants a local position, but the rest is known as an anchored one. Both change by the
  // same offset: from (0, -300) to (0, 100) adds (0, 400) to the local start.
  Vec3 rest = image->LocalPosition() + Vec3(_imageRest - _startAnchoredPosition, 0);

  // For a duration of 1 second: 0.65 up to the peak, then 0.35 back to normal size.
  Sequence growth =
      Sequence::Make(this)
          .Append(Tween::Scale(image, _peakScale, duration * 0.65f).SetEase(Ease::OutCubic))
          .Append(Tween::Scale(image, 1, duration * 0.35f).SetEase(Ease::InOutSine));
  Tween quantity = Tween::Scale(_txtQuantity->GetTransform(), 1, duration).From(0.0f);
  // All parts run side by side. The jump starts at 0.2 seconds and lasts the whole duration, so
  // the heavy tick falls on the landing.
  _entrance =
      Sequence::Make(this)
          .Insert(0, growth)
          .Insert(0, quantity.SetEase(Ease::OutBack))
          .Insert(0, Tween::AnchoredMove(name, _nameRest, _textDropDuration).SetEase(Ease::OutBack))
          .InsertCallback(0.2f, [] { Haptics::Play(HapticKind::Light); })
          .InsertCallback(0.2f + duration, [] { Haptics::Play(HapticKind::Heavy); })
          .Insert(0.2f,
                  Tween::LocalJump(image, rest, _jumpHeight, 1, duration).SetEase(Ease::Linear));
  _entrance.SetUnscaled();
}

void Jackpot_Result_Outfit::Act() {
  // A second tap would start another claim while the icons fly. Init switches the button on again.
  _btnAction->SetInteractable(false);
  if (IsClaimed()) {
    Claim(_cancelToken);
  } else {
    Equip();
    GetInParents<Jackpot_Result>()->Hide();
  }
}

void Jackpot_Result_Outfit::Equip() {
  // Only a trail can be held back here; a won keycap or skin is put on in any case.
  if (_reward->Trail() && !KeepsEquipped()) _reward->Trail()->Equip();
  if (_reward->Keycap()) _reward->Keycap()->Equip();
  if (_reward->Skin()) _reward->Skin()->Equip();
}

const Jackpot_Result_Outfit::Counter& Jackpot_Result_Outfit::CounterOf(Type type) const {
  // Everything that is neither cups nor speed lands at the boosts.
  return type == Type::Trophy ? _cups : type == Type::Speed ? _speed : _boosts;
}

Task<> Jackpot_Result_Outfit::Claim(CancelToken token) {
  // The icons start from the picture, so it has to be at rest first.
  co_await WaitFor(_entrance, token);
  Type type = _reward->RewardType();
  const Counter& counter = CounterOf(type);
  if (!counter.target) co_return GetInParents<Jackpot_Result>()->Hide();  // pays at once
  if (counter.bar) counter.bar->SetActive(true);
  // One icon for each boost, which keeps the shares whole for GrantReward. Cups and speed can be
  // split: 3 rewards on 6 icons are 0.5 each.
  int count = type == Type::ItemBoost ? _rewardCount : std::max(_forcedCurrencyFlyCount, 5);
  std::vector<Task<>> flights;
  for (int i = 0; i < count; ++i)
    flights.push_back(Fly(counter, static_cast<double>(_rewardCount) / count,
                          _boostFlyInterval * static_cast<float>(i), token));
  // The icons take its place. Fly still reads position and size from it while it is off.
  _image->Owner().SetActive(false);
  for (Task<>& flight : flights) co_await flight;
  GetInParents<Jackpot_Result>()->Hide();
}

// Icons shrink until they fit into what they land on.
static float LandingScale(const Transform& target, float iconWidth) {
  // A 100 wide target and a 200 wide icon give a room of 0.5 and a scale of 0.5 * 0.45 = 0.225.
  // The limits keep the icon from vanishing on tiny targets and from staying large on huge ones;
  // without a rectangle the scale is 0.45 * 0.45 = 0.2025.
  const RectTransform* place = target.Owner().GetRect();
  float room = place ? place->Size().x / std::max(iconWidth, 1.0f) : 0.45f;
  return std::clamp(room * 0.45f, 0.08f, 0.45f);
}

Task<> Jackpot_Result_Outfit::Fly(Counter counter, double share, float delay, CancelToken token) {
  co_await WaitSeconds(delay, TaskClock::Unscaled, token);
  constexpr float duration = 0.75f;
  Transform& picture = _image->GetTransform();
  // When the counter has no icon of its own, the prize's picture flies at the width shown.
  float size = counter.icon ? _forcedCurrencyFlyIconSize : _image->GetRect()->Size().x;
  FlyingIcon icon(counter.icon ? counter.icon : _reward->Thumbnail(), size, picture.Position(),
                  *picture.Parent());
  Ref<RectTransform> rect(&icon.Rect());
  // Not awaited: it takes as long as the move below, which is.
  Tween::Scale(rect, LandingScale(*counter.target, rect->Size().x), duration)
      .SetEase(kSoftly)
      .SetUnscaled();
  co_await WaitFor(
      Tween::Move(rect, counter.target->Position(), duration).SetEase(kSoftly).SetUnscaled(),
      token);
  // After the last share has landed, Hide finds no debt and shows no message.
  Jackpot_Result::Pay(share);
}

}  // namespace Game
