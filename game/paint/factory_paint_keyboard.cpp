/*
 * Turns the numbers of one settings asset into prices, speeds, sizes and limits for a level that
 * the caller passes in. The static methods read that asset through Loaded(); the ink methods also
 * read and write the player's saved data. OnInitialize builds the lookups of inks by key and by
 * colour, so it has to run before an ink is looked up. The texture with the ink patterns is put
 * together later, on the first request, and kept from then on. Prices pass through AsShown, so the
 * amount charged is the rounded one.
 */
#include "game/paint/factory_paint_keyboard.h"

#include "base/ui/numbers/utils_number.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/key_field/keyboard_layout.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/presentation/fx/text_spread.h"

namespace Game {

REGISTER_TYPE(Factory_PaintKeyboard, "Game.Factory_PaintKeyboard", Asset);

// Hands the keyboards a function instead of a finished look, so the settings are read when a
// keyboard asks and not at this early moment. Its first call also builds the pattern atlas.
static const StartHook s_paintLook(StartMoment::BeforeFirstScene, [] {
  Keyboard_Static::Paint = [] {
    using Settings = Factory_PaintKeyboard;
    return Keyboard_PaintLook{.plain = Settings::DefaultColor(),
                              .keepTime = Settings::ResetDelay(),
                              .fadeTime = Settings::ResetDuration(),
                              .patterns = Settings::PatternAtlas(),
                              .patternGrid = Settings::PatternAtlasGrid(),
                              .patternOf = &Settings::FindPatternArraySliceByColor};
  };
});
REGISTER_TYPE(PKB_Ink_Can_Asset, "Game.PKB_Ink_Can_Asset", Asset);
REGISTER_TYPE(PKB_Ink_Tank_Asset, "Game.PKB_Ink_Tank_Asset", Asset);

namespace {

// Whole below a thousand, then with two decimals of its unit, as buttons show it: 132, 5.76K.
double AsShown(double price) {
  // Infinity divided by 1000 stays infinite, so the loop below would never end. A steep growth at
  // a very high level can overflow to it.
  if (!std::isfinite(price)) return price;
  double lastDigit = 0.01;
  // Finds the size of the last digit shown. 5764 is divided once, so the digit is worth 0.01 *
  // 1000 = 10 and the price becomes 5760, or 5.76K. Below a thousand the step would be 0.01, which
  // the next line raises to 1.
  for (double shown = price; shown >= 1000; shown /= 1000) lastDigit *= 1000;
  lastDigit = std::max(lastDigit, 1.0);
  return std::round(price / lastDigit) * lastDigit;
}

// A price after so many increases.
double Grown(double base, double factor, int steps) {
  // Rounds once, after the whole power, so rounding errors do not pile up from level to level.
  // Negative steps count as none and give the base price.
  return AsShown(base * std::pow(factor, std::max(0, steps)));
}
double UpgradePrice(double base, float growthPerLevel, int level) {
  // The growth is a fraction and level 1 pays the base price. With base 100 and growth 0.15, level
  // 3 takes two steps: 100 * 1.15 * 1.15 = 132.25, shown and charged as 132.
  return Grown(base, 1 + static_cast<double>(growthPerLevel), level - 1);
}

uint32_t PackColor32(const Rgba8& color) {
  // Widening comes before the shift because a byte would otherwise become a signed int, and a red
  // of 128 or more would reach its sign bit. Red 255, green 128, blue 0 and alpha 255 give
  // 0xFF8000FF.
  return uint32_t{color.r} << 24 | uint32_t{color.g} << 16 | uint32_t{color.b} << 8 | color.a;
}

}  // namespace

void PKB_Ink_Can_Asset::Describe(Fields& fields) {
  fields("_baseCapacity", _baseCapacity);
  fields("_capacityGrowthPerLevel", _capacityGrowthPerLevel);
}
float PKB_Ink_Can_Asset::GetCapacity(int level) const {
  // Grows in a straight line, not by compounding: with base 100 and growth 0.1, level 1 holds 100
  // and level 4 holds 130. Level 0 counts as level 1.
  return _baseCapacity * (1 + _capacityGrowthPerLevel * static_cast<float>(std::max(0, level - 1)));
}

void PKB_Ink_Tank_Asset::Describe(Fields& fields) {
  fields("_baseCapacity", _baseCapacity);
  fields("_regenPercentPerSecond", _regenPercentPerSecond);
}

void Factory_PaintKeyboard::Describe(Fields& fields) {
  fields("_resetDelay", _resetDelay);
  fields("_resetDuration", _resetDuration);
  fields("_defaultColor", _defaultColor);
  fields("_inks", _inks);
  fields("_defaultInk", _defaultInk);
  fields("_moneyText", _moneyText);
  fields("_items", _items);
  fields("_breakAdsPopup", _breakAdsPopup);
  fields("_rankFrame", _rankFrame);
  fields("_canConfig", _canConfig);
  fields("_tankConfig", _tankConfig);
  fields("_canFillDurationSeconds", _canFillDurationSeconds);
  fields("_walkSpeedBase", _walkSpeedBase);
  fields("_walkSpeedIncrementPerLevel", _walkSpeedIncrementPerLevel);
  fields("_walkSpeedDisplayBase", _walkSpeedDisplayBase);
  fields("_walkSpeedDisplayIncrementPerLevel", _walkSpeedDisplayIncrementPerLevel);
  fields("_walkSpeedUpgradeBasePrice", _walkSpeedUpgradeBasePrice);
  fields("_walkSpeedUpgradePriceGrowthPerLevel", _walkSpeedUpgradePriceGrowthPerLevel);
  fields("_paintTankUpgradeBasePrice", _paintTankUpgradeBasePrice);
  fields("_paintTankUpgradePriceGrowthPerLevel", _paintTankUpgradePriceGrowthPerLevel);
  fields("_workerSpeedBase", _workerSpeedBase);
  fields("_workerSpeedIncrementPerLevel", _workerSpeedIncrementPerLevel);
  fields("_workerSpeedDisplayBase", _workerSpeedDisplayBase);
  fields("_workerSpeedDisplayIncrementPerLevel", _workerSpeedDisplayIncrementPerLevel);
  fields("_workerSpeedUpgradeBasePrice", _workerSpeedUpgradeBasePrice);
  fields("_workerSpeedUpgradePriceGrowthPerLevel", _workerSpeedUpgradePriceGrowthPerLevel);
  fields("_rollSizeIncrementPerLevel", _rollSizeIncrementPerLevel);
  fields("_rollSizeUpgradeBasePrice", _rollSizeUpgradeBasePrice);
  fields("_rollSizeUpgradePriceGrowthPerLevel", _rollSizeUpgradePriceGrowthPerLevel);
  fields("_rollLuckStart", _rollLuckStart);
  fields("_rollLuckRewardStep", _rollLuckRewardStep);
  fields("_rollTimeBase", _rollTimeBase);
  fields("_rollTimeMin", _rollTimeMin);
  fields("_rollTimeStepPerLevel", _rollTimeStepPerLevel);
  fields("_rollSpeedUpgradeBasePrice", _rollSpeedUpgradeBasePrice);
  fields("_rngUpgradePriceGrowth", _rngUpgradePriceGrowth);
  fields("_workerBasePrice", _workerBasePrice);
  fields("_workerPriceGrowth", _workerPriceGrowth);
  fields("_workerPrefab", _workerPrefab);
  fields("_workerFallbackSkinPrefab", _workerFallbackSkinPrefab);
  fields("_workerPurchaseLimitBase", _workerPurchaseLimitBase);
  fields("_workerPurchaseLimitBonusPerRebirth", _workerPurchaseLimitBonusPerRebirth);
  UtilsNumber::AmountField(fields, "_rebirthBaseRequirementStr", _rebirthBaseRequirementStr);
  fields("_rebirthRequirementGrowth", _rebirthRequirementGrowth);
  fields("_rebirthWorkerBonusPerLevel", _rebirthWorkerBonusPerLevel);
  fields("_rebirthMultiplierStep", _rebirthMultiplierStep);
}

void Factory_PaintKeyboard::OnInitialize() {
  for (const Ink& ink : _inks) {
    if (!ink) continue;
    // emplace leaves an existing entry alone, so of two inks with the same key the one earlier in
    // _inks is found. The same goes for the colours below.
    _inkDict.emplace(ink->Key(), ink);
    if (ink->Pattern()) _patternInkByColor.emplace(PackColor32(ink->Color32()), ink);
  }
}

// ---- Inks

Factory_PaintKeyboard::Ink Factory_PaintKeyboard::GetInk(const std::string& key) {
  // The default ink need not be in _inks: asking for its key then misses here and still returns
  // it. The result is null if the key is unknown and no default is set.
  auto found = Loaded()._inkDict.find(key);
  return found == Loaded()._inkDict.end() ? DefaultInk() : found->second;
}
Factory_PaintKeyboard::Ink Factory_PaintKeyboard::EquippedInk() {
  return GetInk(Data_PaintKeyboard::InkEquipped().Value());
}
bool Factory_PaintKeyboard::IsInkUnlocked(const std::string& key) {
  // The default ink is settled first, so asking about it does not create a saved entry.
  return (DefaultInk() && DefaultInk()->Key() == key) ||
         Data_PaintKeyboard::GetInkUnlocked(key).Value();
}
void Factory_PaintKeyboard::UnlockInk(const std::string& key) {
  if (key.empty()) return;
  Data_PaintKeyboard::GetInkUnlocked(key).SetValue(true);
  Data_PaintKeyboard::Save();
}
void Factory_PaintKeyboard::EquipInk(const std::string& key) {
  // An empty key changes nothing, so going back to the default ink takes that ink's own key.
  // Whether the ink is unlocked is not checked here and is left to the caller.
  if (key.empty()) return;
  Data_PaintKeyboard::InkEquipped().SetValue(key);
  Data_PaintKeyboard::Save();
}

// ---- Patterns

const Factory_PaintKeyboard::Atlas& Factory_PaintKeyboard::Patterns() {
  // An atlas without patterns is kept as well, so the inks are not searched again on later calls.
  // Inks that change after the first call are not picked up.
  std::optional<Atlas>& atlas = Loaded()._patternAtlas;
  if (!atlas) atlas = Loaded().MakeAtlas();
  return *atlas;
}

// Every cell is as large as the smallest pattern.
Factory_PaintKeyboard::Atlas Factory_PaintKeyboard::MakeAtlas() const {
  std::vector<Ink> inks;
  int side = std::numeric_limits<int>::max();
  for (const Ink& ink : _inks) {
    if (!ink || !ink->Pattern()) continue;
    inks.push_back(ink);
    // Cells are square, so both width and height count: patterns of 256 by 128 and 512 by 512 give
    // a side of 128.
    side = std::min({side, ink->Pattern()->Width(), ink->Pattern()->Height()});
  }
  Atlas atlas;
  // Leaves the texture null and the cells empty, so slice lookups answer -1 and keys are painted
  // in plain colours.
  if (inks.empty()) return atlas;

  const int count = static_cast<int>(inks.size());
  side = std::max(side, 4);
  // Keeps the grid close to a square. Five patterns need ceil(2.24) = 3 columns and (5 + 2) / 3 =
  // 2 rows, which leaves one cell unused.
  atlas.columns = ToInt(std::ceil(std::sqrt(count)));
  atlas.rows = (count + atlas.columns - 1) / atlas.columns;
  const int width = side * atlas.columns, height = side * atlas.rows;
  atlas.texture = Shared<Texture>::Make();
  // The zeros give the texture its full size before blocks are written into it, and unused cells
  // stay transparent. Smaller mip levels would mix neighbouring cells, and wrapping would mix
  // opposite edges.
  atlas.texture->SetPixels(width, height,
                           std::vector<uint8_t>(static_cast<size_t>(width * height * 4)),
                           {.mips = false, .wrap = TextureWrap::Clamp});
  // One target serves for all patterns in turn and brings each to the cell size, because SetBlock
  // below writes exactly side by side pixels.
  RenderTarget scaled(side, side, false);
  for (int cell = 0; cell < count; ++cell) {
    const Ink& ink = inks[static_cast<size_t>(cell)];
    atlas.cells[ink.Get()] = cell;
    scaled.CopyFrom(ink->Pattern());
    // Cells fill row by row: with 3 columns and a side of 128, cell 4 is in column 1 of row 1 and
    // starts at pixel 128, 128.
    if (std::vector<uint8_t> pixels = scaled.ReadPixels(); !pixels.empty())
      atlas.texture->SetBlock(side * (cell % atlas.columns), side * (cell / atlas.columns), side,
                              side, pixels);
  }
  return atlas;
}

Shared<Texture> Factory_PaintKeyboard::PatternAtlas() { return Patterns().texture; }
Vec2 Factory_PaintKeyboard::PatternAtlasGrid() { return {Patterns().columns, Patterns().rows}; }
int Factory_PaintKeyboard::GetPatternArraySlice(const Ink& ink) {
  auto cell = Patterns().cells.find(ink.Get());
  return cell == Patterns().cells.end() ? -1 : cell->second;
}
int Factory_PaintKeyboard::FindPatternArraySliceByColor(const Rgba8& color) {
  // The match is exact, alpha included, and knows nothing but the colour. A plain ink of the same
  // colour would show the pattern too, so a patterned ink needs a colour of its own.
  auto found = Loaded()._patternInkByColor.find(PackColor32(color));
  return found == Loaded()._patternInkByColor.end() ? -1 : GetPatternArraySlice(found->second);
}

// ---- Rules

Factory_PaintKeyboard::Speed Factory_PaintKeyboard::WalkSpeed() {
  // The real speed and the figure shown rise separately. With the default settings level 6 moves
  // at 4.5 + 5 * 0.2 = 5.5 and shows 12 + 5 = 17.
  const Factory_PaintKeyboard& all = Loaded();
  return {all._walkSpeedBase, all._walkSpeedIncrementPerLevel, all._walkSpeedDisplayBase,
          all._walkSpeedDisplayIncrementPerLevel};
}
Factory_PaintKeyboard::Speed Factory_PaintKeyboard::WorkerSpeed() {
  const Factory_PaintKeyboard& all = Loaded();
  return {all._workerSpeedBase, all._workerSpeedIncrementPerLevel, all._workerSpeedDisplayBase,
          all._workerSpeedDisplayIncrementPerLevel};
}

double Factory_PaintKeyboard::WalkSpeedUpgradePrice(int level) {
  return UpgradePrice(Loaded()._walkSpeedUpgradeBasePrice,
                      Loaded()._walkSpeedUpgradePriceGrowthPerLevel, level);
}
double Factory_PaintKeyboard::PaintTankUpgradePrice(int level) {
  return UpgradePrice(Loaded()._paintTankUpgradeBasePrice,
                      Loaded()._paintTankUpgradePriceGrowthPerLevel, level);
}
double Factory_PaintKeyboard::WorkerSpeedUpgradePrice(int level) {
  return UpgradePrice(Loaded()._workerSpeedUpgradeBasePrice,
                      Loaded()._workerSpeedUpgradePriceGrowthPerLevel, level);
}
// Roller sizes begin at level 0.
double Factory_PaintKeyboard::RollSizeUpgradePrice(int level) {
  // The added 1 cancels the one that UpgradePrice takes off, so level 0 pays the base price and
  // level 1 already pays one increase.
  return UpgradePrice(Loaded()._rollSizeUpgradeBasePrice,
                      Loaded()._rollSizeUpgradePriceGrowthPerLevel, level + 1);
}
float Factory_PaintKeyboard::RollSizeScale(int level) {
  constexpr float kMost = 50;  // already wider than all fields; only a damaged save asks for more
  return std::min(kMost,
                  1 + Loaded()._rollSizeIncrementPerLevel * static_cast<float>(std::max(0, level)));
}

Shared<Sprite> Factory_PaintKeyboard::GetRankFrame(PKB_Item_Rank rank) {
  auto found = Loaded()._rankFrame.find(rank);
  return found == Loaded()._rankFrame.end() ? nullptr : found->second;
}
int Factory_PaintKeyboard::RollSpeedMaxLevel() {
  const Factory_PaintKeyboard& all = Loaded();
  // Rounds up so that a last, shorter step still counts as a level. From 2 seconds to 0.5 in steps
  // of 0.4 is 3.75 steps, hence level 4. The step must be above 0, and the base time no less than
  // the minimum.
  return ToInt(std::ceil((all._rollTimeBase - all._rollTimeMin) / all._rollTimeStepPerLevel));
}
float Factory_PaintKeyboard::RollTimeSeconds(int level) {
  auto steps = static_cast<float>(std::clamp(level, 0, RollSpeedMaxLevel()));
  // The last step may overshoot: in that example level 4 gives 2 - 1.6 = 0.4, which is raised to
  // 0.5.
  return std::max(Loaded()._rollTimeMin,
                  Loaded()._rollTimeBase - Loaded()._rollTimeStepPerLevel * steps);
}
double Factory_PaintKeyboard::RollSpeedUpgradePrice(int level) {
  // Here the growth is the whole factor, not a fraction, and levels begin at 0. The default
  // settings give 10, 15 and 22.5 million for levels 0, 1 and 2.
  return Grown(Loaded()._rollSpeedUpgradeBasePrice, Loaded()._rngUpgradePriceGrowth, level);
}

double Factory_PaintKeyboard::WorkerPrice(int ownedCount) {
  // Workers already owned are the steps: at 500 and a factor of 1.2 the first costs 500 and the
  // second 600. The fifth comes to 1036.8 and is rounded to 1040.
  return Grown(Loaded()._workerBasePrice, Loaded()._workerPriceGrowth, ownedCount);
}
int Factory_PaintKeyboard::WorkerPurchaseLimit(int rebirthLevel) {
  return Loaded()._workerPurchaseLimitBase +
         std::max(0, rebirthLevel) * Loaded()._workerPurchaseLimitBonusPerRebirth;
}

double Factory_PaintKeyboard::RebirthRequirement(int rebirthLevel) {
  // The base is text in the settings and is parsed on each call. From 600M and a factor of 1.5,
  // two rebirths raise the requirement to 1350 million.
  return Grown(UtilsNumber::ParseCompactNumber(Loaded()._rebirthBaseRequirementStr),
               Loaded()._rebirthRequirementGrowth, rebirthLevel);
}
float Factory_PaintKeyboard::RebirthMoneyMultiplier(int rebirthLevel) {
  return 1 + Loaded()._rebirthMultiplierStep * static_cast<float>(std::max(0, rebirthLevel));
}

// ---- Things it makes

Ref<Text_Spread> Factory_PaintKeyboard::CreateMoneyText() {
  return Parlex::PoolPrefabGlobal::Get<Text_Spread>(Loaded()._moneyText);
}
Ref<Parlex::Popup> Factory_PaintKeyboard::OpenBreakAdsPopup() {
  const Ref<SceneObject>& popup = Loaded()._breakAdsPopup;
  // Null when the settings name no popup, so callers have to check the result.
  return popup ? Parlex::PopupManager::Create(popup) : nullptr;
}

}  // namespace Game
