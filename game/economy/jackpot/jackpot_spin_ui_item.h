#pragma once

#include "engine/core/task.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/economy/jackpot/jackpot_spin_asset.h"

namespace Game {

// One symbol on a reel.
class Jackpot_Spin_UI_Item : public Component {
 public:
  static std::string GetDisplayName(const Jackpot_Spin_Asset& asset);
  static std::string GetDisplayValue(const Jackpot_Spin_Asset& asset);

  const Shared<Jackpot_Spin_Asset>& Asset() const { return _asset; }
  void Initialize(const Shared<Jackpot_Spin_Asset>& asset);
  Task<> PlayMatchFx(int order);  // later ones start later

  void Describe(Fields& fields) override;

 private:
  Ref<Image> _frame, _thumbnail;
  Ref<::Text> _txtName, _txtRate;
  Ref<SceneObject> _fxFlash;               // effects play whenever they are shown
  std::vector<Ref<SceneObject>> _fxMagic;  // one of them
  Shared<Jackpot_Spin_Asset> _asset;
};

}  // namespace Game
