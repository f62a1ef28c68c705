#pragma once

#include <optional>

#include "engine/core/asset.h"
#include "engine/core/enum_names.h"
#include "engine/scene/component.h"

// A value that counts only while it is overridden; else the engine's own default holds.
template <class T>
struct Override {
  T value{};
  bool overridden = false;

  void Set(const T& wanted) { value = wanted, overridden = true; }
  T Or(const T& otherwise) const { return overridden ? value : otherwise; }
  void Describe(Fields& fields) {
    fields("value", value);
    fields("overridden", overridden);
  }
};

// Bright places shine over their surroundings.
struct Bloom {
  bool active = true;
  Override<float> threshold{0.9f, false};  // linear light from which on it shines
  Override<float> intensity{0.35f, false};
  Override<float> radius{1, false};
  void Describe(Fields& fields);
};

enum class DepthOfFieldMode { Off, Gaussian, Bokeh };
ENUM_NAMES(DepthOfFieldMode, Off, Gaussian, Bokeh)

// Blurs things that are not at the focus distance; with distance 0, everything.
struct DepthOfField {
  bool active = false;
  Override<DepthOfFieldMode> mode{DepthOfFieldMode::Bokeh, false};
  Override<float> focusDistance{10, false};
  Override<float> strength{1, false};
  void Describe(Fields& fields);
};

class PostProfile : public Asset {
 public:
  std::optional<Bloom> bloom;
  std::optional<DepthOfField> depthOfField;

  void Describe(Fields& fields) override;
};

// Sets the post-processing of every camera that has it switched on. The volume that was enabled
// last counts.
class PostVolume : public Component {
 public:
  static Ref<PostVolume> Current();

  // Its own profile, else the shared one, may be none.
  Shared<PostProfile> Profile() const { return _ownProfile ? _ownProfile : _sharedProfile; }
  void SetSharedProfile(Shared<PostProfile> profile) { _sharedProfile = std::move(profile); }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Shared<PostProfile> _ownProfile, _sharedProfile;
};
