/*
 * Loads scenes from files, keeps those in play and switches between them. Load only queues a
 * Request and hands back a SceneLoad to watch; repeated calls of SwitchIfReady start the
 * background read of the front request, wait for its result and then build the scene. The state
 * sits in s_scenes, with two extra scenes for objects made before a scene is active and for
 * survivors. In a replacing load the hooks of the old scenes finish before the new objects are
 * built.
 */
#include "engine/scene/scenes.h"

#include <nlohmann/json.hpp>

#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "engine/scene/project_settings.h"
#include "engine/scene/scene_file.h"
#include "engine/scene/world.h"

namespace {

// Shared by the queue and the ReadFile coroutine, so either can let go first. While both objects
// and error are unset, the read is not finished.
struct Request {
  std::string file;
  int buildIndex;
  SceneLoadMode mode;
  std::shared_ptr<SceneLoad> load;
  std::optional<Json> objects = {};  // set when the file has been read
  std::string error = {};            // or this
};

struct SceneList {
  std::vector<std::unique_ptr<Scene>> scenes;
  std::unique_ptr<Scene> surviving;
  std::unique_ptr<Scene> beforeFirst;  // what start-up code makes; ends with the first load
  Ref<Scene> active;
  std::vector<std::shared_ptr<Request>> requests;  // loaded one at a time, in this order
  bool reading = false;
  bool tearingDown = false;
  bool firstLoaded = false;
  Event<Ref<Scene>> unloaded, loaded;
  Event<Ref<Scene>, Ref<Scene>> activeChanged;
};
RunStatic<SceneList> s_scenes;

std::string NameOf(const std::string& file) {
  // Without a slash, npos + 1 wraps to 0 and the full text is kept. The cut is at the first dot:
  // "levels/Forest.scene.json" gives "Forest".
  std::string name = file.substr(file.rfind('/') + 1);
  return name.substr(0, name.find('.'));
}

// Reads and parses away from the main thread.
Task<> ReadFile(std::shared_ptr<Request> request) {
  auto path = Files::ContentPath(request->file);
  auto result = std::make_shared<std::pair<Json, std::string>>();
  // Works on its own path and result and never touches the request, which SwitchIfReady polls in
  // the meantime.
  auto read = [result, path] {
    std::optional<std::vector<uint8_t>> bytes = Files::ReadBytes(path);
    if (!bytes) {
      result->second = "cannot be read";
      return;
    }
    result->first = JsonFields::Parse(JsonFields::TextIn(*bytes), result->second);
  };
  co_await WaitBackground(read);
  auto& [json, error] = *result;
  // is_object comes first because json["objects"] throws on a list such as [1]. On an object
  // without that key it adds a null, which is_array turns down.
  if (error.empty() && (!json.is_object() || !json["objects"].is_array()))
    error = "a scene has a list of 'objects'";
  if (error.empty())
    request->objects = std::move(json["objects"]);
  else
    request->error = request->file + ": " + error;
}

}  // namespace

std::vector<Ref<SceneObject>> Scene::Roots() const {
  std::vector<Ref<SceneObject>> roots;
  for (Transform* root : _roots) roots.push_back(&root->Owner());
  return roots;
}

int Scenes::Count() { return static_cast<int>(ProjectSettings::Get().scenes.size()); }

int Scenes::BuildIndexOf(std::string_view name) {
  const auto& files = ProjectSettings::Get().scenes;
  for (size_t i = 0; i < files.size(); ++i)
    if (NameOf(files[i]) == name) return static_cast<int>(i);
  return -1;
}

std::shared_ptr<SceneLoad> Scenes::Load(std::string name, SceneLoadMode mode) {
  int index = BuildIndexOf(name);
  if (index >= 0) return Load(index, mode);
  // Developer scenes are not in the settings; they are named by their file.
  if (name.ends_with(".scene.json") && Resources::Exists(name)) return Queue(name, -1, mode);
  std::vector<std::string> names;
  for (const std::string& file : ProjectSettings::Get().scenes) names.push_back(NameOf(file));
  return Fail("there is no scene '" + name + "'" +
              JsonFields::NearestHint(name, TypeRegistry::Nearest(name, names)));
}

std::shared_ptr<SceneLoad> Scenes::Load(int buildIndex, SceneLoadMode mode) {
  const auto& files = ProjectSettings::Get().scenes;
  if (buildIndex < 0 || buildIndex >= Count())
    return Fail("there is no scene number " + std::to_string(buildIndex));
  return Queue(files[static_cast<size_t>(buildIndex)], buildIndex, mode);
}

// The load is done at once and never enters the queue, so the caller can read the error right
// after Load.
std::shared_ptr<SceneLoad> Scenes::Fail(std::string error) {
  auto load = std::make_shared<SceneLoad>();
  Log::Error(error);
  load->_error = std::move(error);
  load->_done = true;
  return load;
}

std::shared_ptr<SceneLoad> Scenes::Queue(std::string file, int buildIndex, SceneLoadMode mode) {
  auto load = std::make_shared<SceneLoad>();
  s_scenes->requests.push_back(
      std::make_shared<Request>(Request{std::move(file), buildIndex, mode, load}));
  return load;
}

Ref<Scene> Scenes::Active() { return s_scenes->active; }

std::vector<Ref<Scene>> Scenes::Loaded() {
  std::vector<Ref<Scene>> all;
  for (const auto& scene : s_scenes->scenes) all.push_back(scene.get());
  return all;
}

bool Scenes::IsLoading() { return !s_scenes->requests.empty(); }
bool Scenes::IsTearingDown() { return s_scenes->tearingDown; }
Event<Ref<Scene>>& Scenes::Unloaded() { return s_scenes->unloaded; }
Event<Ref<Scene>, Ref<Scene>>& Scenes::ActiveChanged() { return s_scenes->activeChanged; }
Event<Ref<Scene>>& Scenes::LoadedEvent() { return s_scenes->loaded; }

std::vector<Ref<SceneObject>> Scenes::Roots() {
  std::vector<Ref<SceneObject>> roots;
  for (const auto& scene : s_scenes->scenes)
    for (Transform* root : scene->_roots) roots.push_back(&root->Owner());
  for (Scene* scene : {s_scenes->beforeFirst.get(), s_scenes->surviving.get()})
    if (scene)
      for (Transform* root : scene->_roots) roots.push_back(&root->Owner());
  return roots;
}

// Goes depth first: an object comes before its children, an earlier branch before a later one. An
// inactive or ending object hides everything below it.
static Ref<SceneObject> FindNamed(SceneObject& object, std::string_view name) {
  if (!object.ActiveInHierarchy() || object.IsDestroyPending()) return {};
  if (object.Name() == name) return &object;
  for (int i = 0; i < object.GetTransform().ChildCount(); ++i)
    if (Ref<SceneObject> found = FindNamed(object.GetTransform().Child(i).Owner(), name))
      return found;
  return {};
}

Ref<SceneObject> Scenes::FindObject(std::string_view path) {
  size_t slash = path.find('/');
  for (const Ref<SceneObject>& root : Roots()) {
    if (slash == std::string_view::npos) {
      if (Ref<SceneObject> found = FindNamed(*root, path)) return found;
    } else if (root->Name() == path.substr(0, slash)) {
      // For "Canvas/Panel" the root is "Canvas" and Find gets "Panel". If nothing is found the
      // loop goes on, since another root may have the same name.
      if (Ref<Transform> found = root->GetTransform().Find(path.substr(slash + 1)))
        return &found->Owner();
    }
  }
  return {};
}

// Until a load makes a scene active, new objects gather in beforeFirst, which the first Replace
// ends.
Scene& Scenes::ForNewObjects() {
  SceneList& state = *s_scenes;
  if (state.active) return *state.active;
  if (!state.beforeFirst) state.beforeFirst = std::make_unique<Scene>();
  return *state.beforeFirst;
}

Scene& Scenes::Surviving() {
  if (!s_scenes->surviving) {
    s_scenes->surviving = std::make_unique<Scene>();
    s_scenes->surviving->_name = "Surviving";
  }
  return *s_scenes->surviving;
}

void SceneObject::SurviveSceneChanges() {
  // A tree moves as a unit, so a child takes its top object along. A second call finds the root
  // already there and returns.
  Transform& root = _transform->Root();
  if (root.Owner().GetScene() == &Scenes::Surviving()) return;
  if (&root != _transform)
    Log::Warning("only objects at the top survive scene changes; the top object was marked", this);
  World::Place(root.Owner(), nullptr, &Scenes::Surviving());
}

void Scenes::Unload(Scene& scene) {
  s_scenes->tearingDown = true;
  // All hooks of the old scene can still read all of its objects.
  World::DestroyAll(scene);
  s_scenes->tearingDown = false;
}

// Each call takes one step at most for the front request: start its read, find it unfinished, fail
// it or build its scene. So a load needs at least two calls.
void Scenes::SwitchIfReady() {
  SceneList& state = *s_scenes;
  if (state.requests.empty()) return;
  std::shared_ptr<Request> request = state.requests.front();
  if (!state.reading) {
    state.reading = true;
    request->load->_progress = 0.1f;
    ReadFile(request);
    return;
  }
  if (!request->objects && request->error.empty()) return;
  state.reading = false;
  // Leaves the queue before any hook runs; the local shared pointer keeps the request alive for
  // the rest of the call.
  state.requests.erase(state.requests.begin());
  if (!request->objects) {
    Log::Error(request->error);
    request->load->_error = request->error;
    request->load->_done = true;
    return;
  }

  auto scene = std::make_unique<Scene>();
  scene->_name = NameOf(request->file);
  scene->_buildIndex = request->buildIndex;
  Ref<Scene> made = scene.get(), previous = state.active;

  // Keeps the ended scenes alive until this function returns, because previous is still handed to
  // the listeners of activeChanged.
  std::vector<std::unique_ptr<Scene>> old;
  if (request->mode == SceneLoadMode::Replace) {
    old = ReplaceAll(std::move(scene));
  } else {
    state.scenes.push_back(std::move(scene));
    if (!state.active) state.active = made;
  }

  // All roots are placed before WakeAll, so the hooks run with the scene's tree complete.
  for (SceneObject* root : SceneFile::Build(request->file, *request->objects, false))
    World::Place(*root, nullptr, &*made);
  World::WakeAll(*made);
  if (request->mode == SceneLoadMode::Replace) World::Raise(state.activeChanged, previous, made);
  World::Raise(state.loaded, made);
  Commit::Ask();
  request->load->_done = true;
  if (!state.firstLoaded) {
    state.firstLoaded = true;
    RunStartHooks(StartMoment::AfterFirstScene);
  }
}

std::vector<std::unique_ptr<Scene>> Scenes::ReplaceAll(std::unique_ptr<Scene> by) {
  SceneList& state = *s_scenes;
  // The active scene stays the old one during these hooks and the unloaded events, so what they
  // create there lands in an old scene.
  for (size_t i = 0; i < state.scenes.size(); ++i) Unload(*state.scenes[i]);
  if (state.beforeFirst) Unload(*state.beforeFirst);
  for (size_t i = 0; i < state.scenes.size(); ++i)
    World::Raise(state.unloaded, state.scenes[i].get());
  std::vector<std::unique_ptr<Scene>> old = std::move(state.scenes);
  state.active = by.get();
  // The content of a moved-from vector is not promised, so it is emptied before the new scene goes
  // in.
  state.scenes.clear();
  state.scenes.push_back(std::move(by));
  if (state.beforeFirst) old.push_back(std::move(state.beforeFirst));
  for (auto& ended : old) World::MoveLateRoots(*ended, *state.active);
  // The ended objects stay in memory until the end of this frame. So their content is only dropped
  // at the next change of scenes.
  Resources::DropUnused();
  return old;
}

void Scenes::EndAll() {
  SceneList& state = *s_scenes;
  state.requests.clear();
  for (size_t i = 0; i < state.scenes.size(); ++i) Unload(*state.scenes[i]);
  for (Scene* scene : {state.beforeFirst.get(), state.surviving.get()})
    if (scene) Unload(*scene);
  // Hooks of the two extra scenes may have created objects, which ForNewObjects puts into the
  // active scene. So the loaded scenes are emptied once more.
  for (size_t i = 0; i < state.scenes.size(); ++i) Unload(*state.scenes[i]);
}
