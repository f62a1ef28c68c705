#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

// A loaded scene.
class Scene : public Object {
 public:
  const std::string& Name() const { return _name; }
  int BuildIndex() const { return _buildIndex; }  // its place in the project settings, or -1
  std::vector<Ref<SceneObject>> Roots() const;

 private:
  friend class Scenes;
  friend class SceneObject;
  friend class Transform;
  friend class World;
  std::string _name;
  int _buildIndex = -1;
  SiblingList _roots;
};

// One requested load. It never finishes in the frame of the request, unless there is no such scene.
class SceneLoad {
 public:
  bool IsDone() const { return _done; }  // also after a failure
  bool HasFailed() const { return !_error.empty(); }
  const std::string& Error() const { return _error; }
  float Progress() const { return _done ? 1.0f : _progress; }

 private:
  friend class Scenes;
  bool _done = false;
  float _progress = 0;
  std::string _error;
};

enum class SceneLoadMode { Replace, Add };

// Loading scenes and finding things in them. When a load fails the old scene plays on.
class Scenes {
 public:
  static std::shared_ptr<SceneLoad> Load(std::string name,
                                         SceneLoadMode mode = SceneLoadMode::Replace);
  static std::shared_ptr<SceneLoad> Load(int buildIndex,
                                         SceneLoadMode mode = SceneLoadMode::Replace);
  static int Count();
  static int BuildIndexOf(std::string_view name);  // -1 for an unknown name

  static Ref<Scene> Active();
  static std::vector<Ref<Scene>> Loaded();
  static bool IsLoading();      // a load is asked for and not done
  static bool IsTearingDown();  // old objects are ending right now: create nothing

  static Event<Ref<Scene>>& Unloaded();
  static Event<Ref<Scene>, Ref<Scene>>& ActiveChanged();  // previous, new
  static Event<Ref<Scene>>& LoadedEvent();

  // In tree order over all loaded scenes, surviving objects last.
  template <class T>
  static Ref<T> FindFirst(bool includeInactive = false) {
    for (const Ref<SceneObject>& root : Roots())
      if (Ref<T> found = root->GetInChildren<T>(includeInactive)) return found;
    return {};
  }
  template <class T>
  static std::vector<Ref<T>> FindAll(bool includeInactive = false) {
    std::vector<Ref<T>> all;
    for (const Ref<SceneObject>& root : Roots())
      for (Ref<T>& found : root->GetAllInChildren<T>(includeInactive)) all.push_back(found);
    return all;
  }
  // By a path, "Canvas/Panel", or a bare name. Only a path also finds inactive objects.
  static Ref<SceneObject> FindObject(std::string_view path);
  static std::vector<Ref<SceneObject>> Roots();

  // Only for the engine.
  static void SwitchIfReady();
  static Scene& ForNewObjects();
  static Scene& Surviving();  // holds what no scene change ends
  static void EndAll();

 private:
  static std::shared_ptr<SceneLoad> Queue(std::string file, int buildIndex, SceneLoadMode mode);
  static std::shared_ptr<SceneLoad> Fail(std::string error);
  // Returns the scenes that have ended, since events may still name them.
  static std::vector<std::unique_ptr<Scene>> ReplaceAll(std::unique_ptr<Scene> by);
  static void Unload(Scene& scene);
};
