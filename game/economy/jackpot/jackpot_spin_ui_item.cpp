/*
 * Fills one reel symbol from its asset and lights it up after a match. Initialize takes the frame
 * and text colour from the config of the asset's ranking, and the words from the two static
 * helpers, whose empty string means that a label has nothing to say. PlayMatchFx runs apart from
 * that and touches just the effect objects, so it works the same whatever the symbol shows.
 */
#include "game/economy/jackpot/jackpot_spin_ui_item.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/type_registry.h"
#include "game/economy/factory_ranking.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/speed_course/course_assets.h"

namespace Game {

REGISTER_TYPE(Jackpot_Spin_UI_Item, "Game.Jackpot_Spin_UI_Item", Component);

static constexpr double MATCH_FX_DELAY = 0.25, MATCH_FX_DURATION = 3;

void Jackpot_Spin_UI_Item::Describe(Fields& fields) {
  fields("_frame", _frame);
  fields("_thumbnail", _thumbnail);
  fields("_txtName", _txtName);
  fields("_txtRate", _txtRate);
  fields("_fxFlash", _fxFlash);
  fields("_fxMagic", _fxMagic);
}

// An amount goes without a name, since its value label, such as x100, already says what it is
// worth.
std::string Jackpot_Spin_UI_Item::GetDisplayName(const Jackpot_Spin_Asset& asset) {
  bool isAmount = asset.RewardType() == Jackpot_Reward_Type::Trophy ||
                  asset.RewardType() == Jackpot_Reward_Type::Speed;
  return isAmount ? "" : Factory_Localize::Get(asset.RewardDisplayValue());
}

std::string Jackpot_Spin_UI_Item::GetDisplayValue(const Jackpot_Spin_Asset& asset) {
  switch (asset.RewardType()) {
    case Jackpot_Reward_Type::Trophy:
    case Jackpot_Reward_Type::Speed:
      return asset.RewardValue().empty() ? "" : "x" + asset.RewardValue();
    case Jackpot_Reward_Type::Trail:
      // The pattern keeps at most two decimals, so a multiplier of 1.5 reads "x1.5 Speed" before
      // translation.
      return asset.Trail() ? Factory_Localize::Get("x{0:0.##} Speed", {asset.Trail()->Multiplier()})
                           : "";
    default: return "";
  }
}

void Jackpot_Spin_UI_Item::Initialize(const Shared<Jackpot_Spin_Asset>& asset) {
  // Without an asset the item keeps its former symbol and look.
  if (!asset) return;
  _asset = asset;
  Ranking_Asset tier = Factory_Ranking::GetConfig(asset->Ranking());
  _thumbnail->SetSprite(asset->Thumbnail());
  _frame->SetSprite(tier.Frame);
  auto show = [&tier](const Ref<::Text>& label, const std::string& words) {
    if (!label) return;
    label->SetContent(words);
    label->SetColor(tier.ColorText);
    label->Owner().SetActive(!words.empty());  // the other label then gets its room
  };
  show(_txtName, GetDisplayName(*asset));
  show(_txtRate, GetDisplayValue(*asset));
}

Task<> Jackpot_Spin_UI_Item::PlayMatchFx(int order) {
  // Order 0 starts at once and order 2 after 0.5 seconds, in real time even if the game is slowed.
  co_await WaitSeconds(order * MATCH_FX_DELAY, TaskClock::Unscaled);
  std::vector<Ref<SceneObject>> effects = {_fxFlash};
  // Drawn once and kept in the list, so that the effect hidden later is the one that was shown.
  if (!_fxMagic.empty()) effects.push_back(ExtensionsList::GetRandom(_fxMagic));
  for (const Ref<SceneObject>& effect : effects)
    if (effect) effect->SetActive(true);
  co_await WaitSeconds(MATCH_FX_DURATION, TaskClock::Unscaled);
  for (const Ref<SceneObject>& effect : effects)
    if (effect) effect->SetActive(false);
}

}  // namespace Game
