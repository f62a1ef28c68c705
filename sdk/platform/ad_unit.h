#pragma once

#include <optional>
#include <string>

#include "engine/core/enum_names.h"
#include "engine/core/event.h"
#include "engine/core/maths.h"
#include "engine/core/task.h"
#include "engine/scene/scene_object.h"

namespace Welkor {

// What one shown ad has earned.
struct AdPayment {
  std::string adUnit, networkName, placement, currency;
  double revenue = 0;
};

// One place for ads, filled by a network. No network serves desktops, so the game's own test ads
// fill it: they take a moment to load, cover what real ones cover, and pay.
class AdUnit : public Object {
 public:
  AdUnit(std::string id, std::string networkName);

  Event<> loaded, loadFailed;
  Event<const AdPayment&> paid;

  virtual void Load();  // a new ad; without an id there never is one
  bool IsReady() const { return _isReady; }

  static void SetHasAds(bool hasAds);  // false: every load fails

 protected:
  void Pay(double revenue);

  bool _isReady = false;

 private:
  Task<> Fetch();

  std::string _id, _networkName;
  bool _isLoading = false;
};

// Covers the screen and stops the game until the player closes it.
class FullScreenAd : public AdUnit {
 public:
  enum class Kind { Interstitial, Rewarded, AppOpen };

  FullScreenAd(std::string id, std::string networkName, Kind kind);

  Event<> displayFailed;  // and nothing else follows
  Event<> rewarded;       // the player has seen it to its end
  Event<> hidden;

  void Show();

 private:
  void Close();

  Kind _kind;
  Ref<SceneObject> _screen;
};

enum class AdPosition { Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Center };
ENUM_NAMES(AdPosition, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Center)

// Sizes are shares of the screen's shorter side, so that an ad changes with the window.
struct AdPlace {
  AdPosition position = AdPosition::Bottom;
  Vec2 size{0.512f, 0.08f};   // of a banner
  float collapsedHeight = 0;  // when the player may make it smaller
};

// Covers a part of the screen while the game goes on.
class BoardAd : public AdUnit {
 public:
  BoardAd(std::string id, std::string networkName);
  ~BoardAd() override { Hide(); }

  void Load() override;  // appears at once if it was asked for meanwhile
  void Show(const AdPlace& place);
  void Hide();

 private:
  void Present();

  std::optional<AdPlace> _place;  // where it was asked for
  Ref<SceneObject> _board;
  bool _hasPaid = false;
};

}  // namespace Welkor
