/*
 * Turns the parsed JSON of scenes and templates into object trees and resolves the references
 * between them. The builder works in passes: it first makes the objects and components and notes
 * which JSON belongs to which component, then reads the noted fields, and last calls OnAuthored.
 * References can therefore point forward in the file, and a hook finds the fields of the other
 * components filled. Problems are logged with file and object path, and the build goes on with
 * what is left.
 */
#include "engine/scene/scene_file.h"

#include <nlohmann/json.hpp>

#include "engine/core/authored_event.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/type_registry.h"
#include "engine/scene/layers.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace {

// Without a type name the object itself is preferred if the field accepts it, then its first
// accepted component. With a type name only components count, matched by full or short name, and
// the field must still accept them.
Object* ThingOn(SceneObject& object, std::string_view typeName, const FieldType& wanted) {
  if (typeName.empty() && wanted.Accepts(&object)) return &object;
  for (const auto& component : object.Components()) {
    if (!wanted.Accepts(component.get())) continue;
    const TypeInfo* type = TypeRegistry::Of(*component);
    if (typeName.empty() ||
        (type && (type->FullName() == typeName || type->ShortName() == typeName)))
      return component.get();
  }
  return nullptr;
}

// "Panel/Close:Popup" in its two halves.
std::pair<std::string, std::string> SplitType(const std::string& reference) {
  // The last colon counts, and a reference without one gets an empty type, which lets the wanted
  // field type decide alone.
  size_t colon = reference.rfind(':');
  if (colon == std::string::npos) return {reference, ""};
  return {reference.substr(0, colon), reference.substr(colon + 1)};
}

class Builder {
 public:
  Builder(const std::string& file, bool asTemplate) : _file(file), _asTemplate(asTemplate) {}

  std::vector<SceneObject*> roots;

  void Run(const Json& objects) {
    if (!objects.is_array()) return Bad("", "'objects' takes a list");
    for (const Json& node : objects)
      if (SceneObject* object = MakeObject(node, nullptr)) roots.push_back(object);
    // All objects are there: now fields can point to any of them.
    for (const Filling& filling : _fillings) Fill(filling);
    // A separate loop, so that no hook runs while fields are still unread. An object's rectangle
    // is noted before those of the children listed under it, so a child works out its size from a
    // parent that is already finished.
    for (const Filling& filling : _fillings)
      Guarded(filling.component, [&] { filling.component->OnAuthored(); });
  }

 private:
  // Points into the JSON handed to Build, or at a static empty object, so it is good only while
  // that JSON lives.
  struct Filling {
    Component* component;
    const Json* json;
  };

  void Bad(const std::string& where, const std::string& what) {
    Log::Write(LogLevel::Error, _file + ": " + what, where);
  }

  using Inherited = std::vector<Ref<Transform>>;  // children that a template has brought

  // An object comes from one of three places: a child that the parent's template brought, a fresh
  // clone of a template, or a new empty object. Values, components and children are then laid over
  // it in the same way. Returns null, after logging, if the node is no object or its template
  // can't be loaded; its children are then skipped too.
  SceneObject* MakeObject(const Json& node, SceneObject* parent, Inherited* inherited = nullptr) {
    std::string parentPath = parent ? parent->PathInScene() : "";
    if (!node.is_object()) {
      Bad(parentPath, "an object is written in braces");
      return nullptr;
    }
    std::string name = Text(node, "name", parentPath);
    SceneObject* object = nullptr;
    // A node that names its own template is not matched with an inherited child, but adds a clone
    // beside it.
    if (inherited && !node.contains("template")) {
      auto there = std::ranges::find_if(
          *inherited, [&](const Ref<Transform>& child) { return child->Owner().Name() == name; });
      if (there != inherited->end()) {
        object = &(*there)->Owner();
        // Each inherited child is taken once. If the template has two children named "Key", two
        // nodes of that name change them in order, and a third node makes a new object.
        inherited->erase(there);
      }
    }
    if (!object) {
      if (auto base = node.find("template"); base != node.end()) {
        std::string path = base->is_string() ? base->get<std::string>() : "";
        Ref<SceneObject> root = Template::Load(path);
        if (!root) {
          Bad(parentPath + "/" + name,
              "there is no template '" + path + "'" +
                  JsonFields::NearestHint(path, Resources::NearestPath(path)));
          return nullptr;
        }
        object = CloneTemplate(*root);
        if (!name.empty()) object->SetName(name);
      } else {
        object = &World::Make(name.empty() ? "Object" : name, node.contains("rect"), _asTemplate);
      }
      // Placing comes before the values are read, because a rectangle turns a position into an
      // anchored one with its parent's size, and logged paths include the parents.
      if (parent) World::Place(*object, &parent->GetTransform(), nullptr);
      // Only a newly made object takes over its parent's layer; a clone keeps the one from its
      // template.
      if (parent && !node.contains("layer") && !node.contains("template"))
        object->SetLayer(parent->Layer());
    }
    ReadOwnValues(node, *object);
    if (auto components = node.find("components"); components != node.end())
      for (const Json& entry : *components) MakeComponent(entry, *object);
    if (auto children = node.find("children"); children != node.end()) {
      // Taken before the first child is made, so that nodes match only what was there already and
      // not each other's objects.
      Inherited brought = object->GetTransform().Children();
      for (const Json& child : *children) MakeObject(child, object, &brought);
    }
    return object;
  }

  // Clones the tree, then redirects the object fields of each copy: a target inside the template
  // is replaced by its copy, and one outside it stays as it is.
  SceneObject* CloneTemplate(const SceneObject& root) {
    std::vector<std::pair<Object*, Object*>> copies;
    SceneObject& copy = World::CloneTree(root, _asTemplate, copies);
    // Sorted by the original's address for the binary search below.
    std::ranges::sort(copies);
    for (auto& [from, to] : copies)
      RemapObjects(
          [made = to](Fields& fields) { made->Describe(fields); },
          [&copies](Object* target) -> Object* {
            auto found =
                std::ranges::lower_bound(copies, target, {}, &std::pair<Object*, Object*>::first);
            return found != copies.end() && found->first == target ? found->second : target;
          });
    return &copy;
  }

  // Gives an empty text both for a missing entry and for one of the wrong kind, but only the
  // latter is logged.
  std::string Text(const Json& node, const char* key, const std::string& where) {
    auto found = node.find(key);
    if (found == node.end()) return "";
    if (found->is_string()) return found->get<std::string>();
    Bad(where, std::string("'") + key + "' takes a text");
    return "";
  }

  void ReadOwnValues(const Json& node, SceneObject& object) {
    ReportUnknownEntries(node, object);
    ReadPlainValues(node, object);
    ReadLayer(node, object);
    if (auto rect = node.find("rect"); rect != node.end()) {
      if (object.GetRect())
        _fillings.push_back({object.GetRect(), &*rect});
      else
        Bad(object.PathInScene(), "'rect' is for objects that were made as rectangles");
    } else if (object.GetRect()) {
      // A rectangle without an entry is noted as well, so that its OnAuthored still runs and works
      // out the size. The object is static because the filling keeps its address.
      static const Json nothing = Json::object();
      _fillings.push_back({object.GetRect(), &nothing});
    }
  }

  void ReportUnknownEntries(const Json& node, const SceneObject& object) {
    static const std::vector<std::string> known{"name", "template",   "active",   "layer",
                                                "tag",  "position",   "rotation", "scale",
                                                "rect", "components", "children"};
    // Keys that begin with two slashes are let through, so they can serve as remarks in the file.
    for (const auto& [key, value] : node.items())
      if (!key.starts_with("//") && std::ranges::find(known, key) == known.end())
        Bad(object.PathInScene(), "no such entry '" + key + "'; the nearest is '" +
                                      TypeRegistry::Nearest(key, known) + "'");
  }

  // These go through the same reader as all fields.
  void ReadPlainValues(const Json& node, SceneObject& object) {
    // The variables start with the object's present values, so whatever the node leaves out stays
    // as the template or the defaults had it.
    Transform& transform = object.GetTransform();
    bool active = object.ActiveSelf();
    std::string tag = object.Tag();
    Vec3 position = transform.LocalPosition(), scale = transform.LocalScale();
    Quat rotation = transform.LocalRotation();
    auto describe = [&](Fields& fields) {
      fields("active", active);
      fields("tag", tag);
      fields("position", position);
      fields("rotation", rotation);
      // A scale written as one number would not fit the vector reader, so it is kept from it and
      // spread over the axes below: 2 becomes (2, 2, 2).
      if (auto found = node.find("scale"); found != node.end() && !found->is_number())
        fields("scale", scale);
    };
    // Unknown entries are skipped here because the node also holds others, such as "children";
    // ReportUnknownEntries has dealt with real strangers.
    for (const auto& problem : JsonFields::Read(node, describe, JsonFields::Unknown::Skip))
      Bad(object.PathInScene(), problem.field + " " + problem.message);
    if (auto found = node.find("scale"); found != node.end() && found->is_number())
      scale = Vec3(found->get<float>());
    object.SetTag(tag);
    // On a rectangle this sets the anchored position and depth at once. The "rect" entry is read
    // later, so an anchoredPosition there wins.
    if (node.contains("position")) transform.SetLocalPosition(position);
    transform.SetLocalRotation(rotation);
    transform.SetLocalScale(scale);
    if (active != object.ActiveSelf()) object.SetActive(active);
  }

  void ReadLayer(const Json& node, SceneObject& object) {
    std::string layer = Text(node, "layer", object.PathInScene());
    if (layer.empty()) return;
    int number = Layers::Find(layer);
    if (number >= 0) return object.SetLayer(number);
    Bad(object.PathInScene(),
        "there is no layer '" + layer + "'" +
            JsonFields::NearestHint(layer, TypeRegistry::Nearest(layer, Layers::Names())));
  }

  // Entries are matched with components of exactly the same type that no earlier entry has
  // claimed. If the template brought one such component and the file lists two, the first entry
  // changes the inherited one and the second adds another.
  void MakeComponent(const Json& entry, SceneObject& object) {
    std::string typeName = JsonFields::TypeNameIn(entry);
    const TypeInfo* type = TypeRegistry::Find(typeName);
    Component* component = nullptr;
    if (type)
      for (const auto& there : object.Components())
        if (TypeRegistry::Of(*there) == type && !IsFilled(*there)) {
          component = there.get();
          break;
        }
    if (!component && type) component = World::AttachQuietly(object, type->Create());
    if (!component) {
      Bad(object.PathInScene(), "there is no component '" + typeName + "'; the nearest is '" +
                                    TypeRegistry::NearestName(typeName) + "'");
      return;
    }
    // Noting the component also marks it as claimed for the entries that follow.
    _fillings.push_back({component, &entry});
  }

  bool IsFilled(const Component& component) const {
    return std::ranges::find(_fillings, &component, &Filling::component) != _fillings.end();
  }

  // Reads one component's fields, with references resolved from its own object. Needs the complete
  // tree, so it must not run before Run has made all roots.
  void Fill(const Filling& filling) {
    Component& component = *filling.component;
    std::string path = component.Owner().PathInScene();
    bool enabled = component.IsEnabled();
    auto describe = [&](Fields& fields) {
      // Transforms don't offer "enabled", so writing it in a "rect" entry is reported as unknown.
      if (!dynamic_cast<Transform*>(&component)) fields("enabled", enabled);
      component.Describe(fields);
    };
    JsonFields::Sources sources{
        [&](const std::string& reference, const FieldType& wanted) {
          return Find(reference, component.Owner(), wanted);
        },
        &Resources::LoadAsset,
        [&](const std::string& reference, FieldKind kind) {
          // Only picks where to look for a similar name to suggest: among resource paths, or among
          // the objects of this file.
          bool isFile = kind == FieldKind::Asset || reference.find(".json") != std::string::npos;
          return isFile ? Resources::NearestPath(reference) : NearestObject(reference);
        }};
    const TypeInfo* type = TypeRegistry::Of(component);
    std::string typeName = type ? std::string(type->ShortName()) + "." : "";
    for (const auto& problem :
         JsonFields::Read(*filling.json, describe, JsonFields::Unknown::Report, sources))
      Bad(path, typeName + problem.field + " " + problem.message);
    // Checked after reading, since this looks at the values that the fields now hold.
    for (const std::string& problem :
         AuthoredCall::Problems([&](Fields& fields) { component.Describe(fields); }))
      Bad(path, typeName + problem);
    component.SetEnabled(enabled);
  }

  // Resolves a reference in three ways: through a template file, relative to the given object, or
  // from the roots of this file. Null means that the path leads nowhere or nothing there fits the
  // field.
  Object* Find(const std::string& reference, SceneObject& from, const FieldType& wanted) {
    if (reference.find(".template.json") != std::string::npos)
      return SceneFile::FindInTemplate(reference, wanted);
    auto [path, typeName] = SplitType(reference);
    SceneObject* object = nullptr;
    if (path == "." || path.starts_with("./") || path == ".." || path.starts_with("../")) {
      Transform* at = &from.GetTransform();
      // Each round climbs one parent and cuts three characters. "../Beside" leaves "Beside" to
      // look up below the parent; ".." is cut to nothing and means the parent itself. Climbing
      // past the root leaves no transform and ends in null below.
      while (at && (path == ".." || path.starts_with("../"))) {
        at = at->Parent();
        path.erase(0, 3);
      }
      if (path.starts_with("./")) path.erase(0, 2);
      if (path == ".") path.clear();
      if (!at) return nullptr;
      if (path.empty()) {
        object = &at->Owner();
      } else if (Ref<Transform> found = at->Find(path)) {
        object = &found->Owner();
      }
    } else {
      object = FindFromTop(path);
    }
    return object ? ThingOn(*object, typeName, wanted) : nullptr;
  }

  // Compares without the ":Type" part, because the collected paths have none.
  std::string NearestObject(const std::string& reference) const {
    std::vector<std::string> paths;
    std::function<void(const Transform&)> collect = [&](const Transform& at) {
      paths.push_back(at.Owner().PathInScene());
      for (int i = 0; i < at.ChildCount(); ++i) collect(at.Child(i));
    };
    for (const SceneObject* root : roots) collect(root->GetTransform());
    return TypeRegistry::Nearest(SplitType(reference).first, paths);
  }

  // Roots may share a name, so one that lacks the rest of the path doesn't end the search; the
  // next of that name is tried.
  SceneObject* FindFromTop(const std::string& path) {
    size_t slash = path.find('/');
    std::string first = path.substr(0, slash);
    for (SceneObject* root : roots) {
      if (root->Name() != first) continue;
      if (slash == std::string::npos) return root;
      if (Ref<Transform> found = root->GetTransform().Find(path.substr(slash + 1)))
        return &found->Owner();
    }
    // Inside a template the top object's own name may be left out.
    if (_asTemplate && roots.size() == 1)
      if (Ref<Transform> found = roots[0]->GetTransform().Find(path)) return &found->Owner();
    return nullptr;
  }

  // Held by reference, so the file name must outlive the builder.
  const std::string& _file;
  bool _asTemplate;
  std::vector<Filling> _fillings;
};

}  // namespace

std::vector<SceneObject*> SceneFile::Build(const std::string& file, const Json& objects,
                                           bool asTemplate) {
  Builder builder(file, asTemplate);
  builder.Run(objects);
  return std::move(builder.roots);
}

// The type is split off before the '#': "ui/toast.template.json#Label:Text" gives the file, then
// "Label" below its top object, then "Text" on that. Without a '#' the top object itself is meant.
Object* SceneFile::FindInTemplate(const std::string& reference, const FieldType& wanted) {
  auto [place, typeName] = SplitType(reference);
  size_t hash = place.find('#');
  Ref<SceneObject> object = Template::Load(place.substr(0, hash));
  if (object && hash != std::string::npos) {
    Ref<Transform> found = object->GetTransform().Find(place.substr(hash + 1));
    object = found ? Ref<SceneObject>(&found->Owner()) : nullptr;
  }
  return object ? ThingOn(*object, typeName, wanted) : nullptr;
}
