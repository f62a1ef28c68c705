/*
 * Gives a step bonus to characters who step on a tile, and colours and labels the tile to match.
 * The number in the object's name picks the bonus from the world's list, and this comes first at
 * the start because texts and colour depend on it. The stands share one equipped stand in
 * ZTL_Static; a change of it or of the cups makes them choose their colour again. Apart from the
 * stands, a single listener on the cups tells the player when spending has lowered the best bonus
 * within reach.
 */
#include "game/speed_course/stations/step_stand.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/text/locales.h"
#include "game/character/character.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/localize/localize_key.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Step_Stand, "Game.ZTL_Step_Stand", MonoCached);

namespace {

constexpr char kStepSprite[] = R"(<style="shoes"></style>)";
const int kBaseColor = ShaderProperty::Id("_BaseColor"), kColor = ShaderProperty::Id("_Color"),
          kTile = ShaderProperty::Id("_Tile");

}  // namespace

void ZTL_Step_Stand::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_renderer", _renderer);
  fields("_txtStep", _txtStep);
  fields("_txtEntrophyRequired", _txtEntrophyRequired);
  fields("_pressedTrans", _pressedTrans);
  fields("_pressedLocalY", _pressedLocalY);
  fields("_moveDuration", _moveDuration);
  fields("_moveEase", _moveEase);
}

void ZTL_Step_Stand::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_renderer) _renderer = GetInChildren<MeshRenderer>(true);
  if (!_pressedTrans) _pressedTrans = &GetTransform();
  // Read before anything moves, since both heights used later are measured from it.
  _restY = _pressedTrans->LocalPosition().y;
  Locales::SelectedChanged().Add(this, &ZTL_Step_Stand::UpdateTexts);
}

void ZTL_Step_Stand::OnStart() {
  FindBonus();
  SetTile();
  UpdateTexts();
  // If nothing is equipped yet, the stand with the best bonus for the player claims the place; a
  // stand that starts later finds it taken.
  if (!ZTL_Static::Now().EquippedStepBonus.Value() && _config == ZTL_Static::GetBestStepBonus())
    ZTL_Static::Now().EquippedStepBonus.SetValue(this);
  UpdateLook();
  Data_Currency::Cup().OnValueChanged.Add(this, &ZTL_Step_Stand::OnCupsChanged);
  ZTL_Static::Now().EquippedStepBonus.OnValueChanged.Add(this, &ZTL_Step_Stand::OnEquippedChanged);
  Parlex::StaticBus<Event_ZTL_StepBonus_AutoEquip>::Subscribe(this, &ZTL_Step_Stand::OnAutoEquip);
}

void ZTL_Step_Stand::OnDisable() {
  OptCollisionRegister::OnDisable();
  _move.Stop();
  // Whoever stood here is forgotten, so that the next one to enter counts as the first and presses
  // the tile down.
  _charactersInTrigger = 0;
}

// "Stand_4" gives 4 and "Stand_2_7" gives 7, as the last mark counts. A name without a mark, or
// with something other than a number after it, gives 0.
int64_t ZTL_Step_Stand::Number() const {
  const std::string& name = Owner().Name();
  const size_t mark = name.rfind('_');
  return mark == std::string::npos ? 0 : NumberText::ParseWhole(name.substr(mark + 1)).value_or(0);
}

void ZTL_Step_Stand::FindBonus() {
  const auto& bonuses = ZTL_Static::World()->StepBonusAssets();
  const int64_t number = Number();
  if (number < 1 || number > std::ssize(bonuses))
    return Log::Warning("this world's list of step bonuses has none for this stand", this);
  // Numbers start at 1 and the list at 0, so "Stand_4" takes entry 3. Out of range, _config stays
  // null, and the stand is never unlocked and keeps its colour and texts.
  _config = bonuses[static_cast<size_t>(number - 1)];
}

// ---- Stepping onto it

void ZTL_Step_Stand::OnTriggerEnterFunc(Ref<Character> character) {
  // Only the first to arrive moves the tile. Counting comes before the checks below, so that each
  // exit has its entry even for characters who get no bonus.
  if (_charactersInTrigger++ == 0) MoveTo(_restY + _pressedLocalY);
  Ref<ZTL_Character> racer = character->GetCached<ZTL_Character>();
  if (!racer) return;
  if (!character->IsPlayer()) {
    // Characters other than the player get the bonus whatever it costs.
    racer->SetStepBonus(_config);
  } else if (IsUnlocked(Data_Currency::Cup().Value()) && IsAsGoodAs(racer->StepBonus())) {
    ZTL_Static::Now().EquippedStepBonus.SetValue(this);
    racer->SetStepBonus(_config);
  }
}

// A player who walks back over the tiles keeps the best one.
bool ZTL_Step_Stand::IsAsGoodAs(const Shared<ZTL_Step_Bonus_Asset>& bonus) const {
  return !bonus || _config->BonusValuePerStep() >= bonus->BonusValuePerStep();
}

void ZTL_Step_Stand::OnTriggerExitFunc(Ref<Character>) {
  // An exit may still come after OnDisable has set the count to 0, and mustn't take it below that.
  _charactersInTrigger = std::max(0, _charactersInTrigger - 1);
  if (_charactersInTrigger == 0) MoveTo(_restY);
}

// Takes a height, not a distance, so a move broken off halfway still ends in the right place. From
// a rest at 0 the default sinks to -0.08.
void ZTL_Step_Stand::MoveTo(float localY) {
  _move.Stop();
  _move = Tween::LocalMoveY(_pressedTrans, localY, _moveDuration).SetEase(_moveEase);
}

// ---- After cups were spent

static std::string Amount(double value) {
  return Factory_Localize_Number::CompactRounded(value, 2);
}

static RunStatic<double> s_lastCups;

// Waits for the frame's end, because the shop's own message would replace it.
static Task<> TellAtFrameEnd(std::string message) {
  constexpr float kTimeToRead = 3;  // seconds, as the eye is still on what was bought
  co_await WaitFrameEnd();
  Parlex::UINotificationText::Push(message, kTimeToRead);
}

// Says how much less a step is worth after cups were spent, wherever that was. Not to players who
// have never run on the course, since they don't know the tiles.
static void TellLoweredBonus(const double&) {
  // The new amount is stored before any return below, so the next change is compared with this one
  // even if nothing is said now.
  const double cups = Data_Currency::Cup().Value(), cupsBefore = std::exchange(*s_lastCups, cups);
  const auto world = Factory_Zoomtile::GetWorld(Data_Zoomtile::LastWorldID().Value());
  if (!world || cups >= cupsBefore || Data_Zoomtile::SpeedLogic().Value() <= 0) return;
  const auto bonus = world->GetBestStepBonus(cups), lost = world->GetBestStepBonus(cupsBefore);
  // A drop from 100 to 99 cups loses a bonus that needs 100, but a drop from 150 to 120 changes
  // nothing if no bonus lies between. What 99 cups can reach, 100 could too, so there is a lost
  // bonus whenever there is a current one.
  if (!bonus || bonus->BonusValuePerStep() >= lost->BonusValuePerStep()) return;
  TellAtFrameEnd(GameConstants::MsgZtlStepBonusLowered("+" + Amount(bonus->BonusValuePerStep()),
                                                       Amount(lost->EntrophyRequired()),
                                                       "+" + Amount(lost->BonusValuePerStep())));
}

// Registered once for the game and not by each stand, so a drop is told once. The amount is noted
// before listening, or the first change would have nothing true to compare with.
static const StartHook s_lowerings(StartMoment::AfterFirstScene, [] {
  *s_lastCups = Data_Currency::Cup().Value();
  Data_Currency::Cup().OnValueChanged.Add(&TellLoweredBonus);
});

// ---- Colour and texts

void ZTL_Step_Stand::OnAutoEquip(const Event_ZTL_StepBonus_AutoEquip* event) {
  // Each stand hears the event, and the one that holds the named bonus answers.
  if (event->asset == _config) ZTL_Static::Now().EquippedStepBonus.SetValue(this);
}

void ZTL_Step_Stand::UpdateLook() {
  if (!_config || !_renderer || !_renderer->SharedMaterial()) return;
  // Locked is tested first, so an equipped stand whose price is no longer covered also looks
  // locked.
  const Color& color = !IsUnlocked(Data_Currency::Cup().Value()) ? Factory_Zoomtile::LockedColor()
                       : ZTL_Static::Now().EquippedStepBonus.Value() == this
                           ? Factory_Zoomtile::EquippedColor()
                           : Factory_Zoomtile::AvailableColor();
  // Starts from the present block instead of an empty one, to keep the picture that SetTile put
  // there.
  PropertyBlock look = _renderer->Block();
  look.SetColor(_renderer->SharedMaterial()->Has(kBaseColor) ? kBaseColor : kColor, color);
  _renderer->SetBlock(look);
}

void ZTL_Step_Stand::UpdateTexts() {
  if (!_config) return;
  auto show = [](const Ref<::Text>& text, const std::string& content) {
    if (!text) return;
    text->SetWraps(false);
    text->SetContent(content);
  };
  show(_txtStep, kStepSprite + Factory_Localize::Get(LocalizeKey::ZtlStepBonus,
                                                     {Amount(_config->BonusValuePerStep())}));
  const double cups = _config->EntrophyRequired();
  // A bonus that costs nothing has a text of its own instead of a requirement of 0 cups.
  show(_txtEntrophyRequired, Factory_Localize::Get(cups > 0 ? LocalizeKey::ZtlTrophyRequired
                                                            : LocalizeKey::ZtlTrophyRequiredNone,
                                                   {Amount(cups)}));
}

void ZTL_Step_Stand::SetTile() {
  const int64_t number = Number();
  // The first stand keeps the material's own picture, and so does one without a number.
  if (number <= 1 || !_renderer || !_renderer->SharedMaterial() ||
      !_renderer->SharedMaterial()->Has(kTile))
    return;
  PropertyBlock look = _renderer->Block();
  look.SetFloat(kTile,
                _renderer->SharedMaterial()->GetFloat(kTile) + static_cast<float>(number - 1));
  _renderer->SetBlock(look);
}

}  // namespace Game
