#pragma once

#include <map>
#include <vector>

#include "engine/scene/scene_object.h"

namespace WelkorCommon {

struct PoolObject {
  int id = 0;
  Ref<SceneObject> ob;
  int amount = 0;  // made in advance; with 0 there never is one

  void Describe(Fields& fields);
};

struct PoolGroup {
  std::string name;
  int id = 0;
  std::vector<PoolObject> listPoolObject;

  void Describe(Fields& fields);
};

// Keeps copies of things ready, found by the numbers of their group and kind.
class PoolManager : public Component {
 public:
  static Ref<PoolManager> Instance();

  Ref<SceneObject> Activate(int groupId, int id);  // none of an unknown kind
  void Deactivate(int groupId, int id, const Ref<SceneObject>& object);

  void Describe(Fields& fields) override { fields("listPoolGroup", _listPoolGroup); }
  void OnCreate() override;
  void OnStart() override;

 private:
  struct Kind {
    Ref<SceneObject> original;
    std::vector<Ref<SceneObject>> idle, activated;
  };
  void Make(Kind& kind);

  std::vector<PoolGroup> _listPoolGroup;
  std::map<std::pair<int, int>, Kind> _kinds;
};

}  // namespace WelkorCommon
