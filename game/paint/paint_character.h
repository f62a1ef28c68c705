#pragma once

#include "base/core/components/mono_cached.h"
#include "game/key_field/press_source.h"
#include "game/paint/ink/ink_asset.h"

namespace Game {

class Character;
class Character_Skin;
class PKB_Ink_Can;
class PKB_Paint_Can;
class PKB_Paint_Roller;

// A character that paints: the player or a worker. It is paid for every key that it presses afresh
// while it has ink, and shows its earnings a few times a second.
class PKB_Character : public MonoCached, public IKB_Painter {
 public:
  static constexpr char kDriver[] = "[PKB_Character_Driver]";
  static constexpr char kTickFailure[] = "[PKB_Character] Tick lỗi ở";
  static constexpr int MAX_WORKER_TEXT_PER_SECOND = 12;  // of all workers together

  bool IsPlayer() const;

  static Shared<PKB_Ink_Asset> Ink();  // the player's; workers use it, too
  static Color InkColor();             // clear without one
  Color PaintColor() const override { return InkColor(); }
  bool HasInk() const override;  // always true without a can
  void OnPainted(int freshKeys) override;
  void ConsumeInk(int amount);
  void AddEarning(int freshPressCount);
  void AddItemEarning(double money);  // for a key with a keycap on it
  static float MoneyMultiplier();

  void SetEquipped(bool equipped);  // takes the roller out
  // Hangs the can on this figure's back and puts the roller into its hands. Has to be called in the
  // frame in which another figure takes the place of the old one, or the can ends with that.
  void SetFigure(Ref<Character_Skin> figure);
  void ApplyRollSize();
  static void ApplyRollSizeToPlayer();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Tick() override;

 private:
  static bool TryConsumeWorkerTextBudget();
  float BatchInterval() const;
  bool ShowsTexts() const;
  void Earn(double money);
  void Flush();
  void ShowEquipped();
  void OnInkEquipped(const std::string&) { RefreshInk(); }
  void RefreshInk();

  Ref<Character> _character;     // workers have none
  Ref<PKB_Paint_Can> _paintCan;  // the visible can
  Ref<PKB_Paint_Roller> _paintRoller;
  Ref<PKB_Ink_Can> _inkCan;  // workers have none
  double _pendingTextMoney = 0;
  float _timer = 0;  // seconds that money has waited for its text
  bool _isEquipped = false;
};

}  // namespace Game
