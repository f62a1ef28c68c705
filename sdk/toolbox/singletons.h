#pragma once

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "sdk/toolbox/event_manager.h"

namespace WelkorCommon {

template <class T>
std::string ClassName() {
  std::string name = FieldTypeName<T>();
  return name.substr(name.rfind('.') + 1);
}

// The only component of its class: found in the scenes, else created. None once the game quits.
template <class T>
class Singleton : public Component {
 public:
  static Ref<T> Instance() {
    if (!Application::IsPlaying()) return {};
    if (!*s_instance) *s_instance = Scenes::FindFirst<T>();
    if (*s_instance) return *s_instance;
    *s_instance = SceneObject::Create("(Singleton) " + ClassName<T>())->template Add<T>();
    (*s_instance)->Owner().SurviveSceneChanges();
    (*s_instance)->Init();
    return *s_instance;
  }

 protected:
  virtual void Init() = 0;  // only called if it was created here

 private:
  static inline RunStatic<Ref<T>> s_instance;
};

// The last component of its class that came to life; one is made when there is none.
template <class T, class Base = Component>
class BaseInstance : public Base {
 public:
  static Ref<T> Instance() {
    if (!*s_instance) *s_instance = SceneObject::Create(ClassName<T>())->template Add<T>();
    return *s_instance;
  }
  void OnCreate() override { *s_instance = static_cast<T*>(this); }

 private:
  static inline RunStatic<Ref<T>> s_instance;
};

// The component on the object that is named like its class. When there is none, it is made from
// the template that the class names, and put on the canvas:
//   static constexpr char kPrefab[] = "ui/shop.template.json"; static constexpr int kSiblingIndex =
//   3;
template <class T>
class SingletonPrefab : public EventComponent {
 public:
  static Ref<T> Instance() {
    if (!*s_instance) *s_instance = Find();
    return *s_instance;
  }
  static bool IsAwake() { return static_cast<bool>(*s_instance); }

  void SetParent(const Ref<SceneObject>& parent) {
    if (parent) GetTransform().SetParent(&parent->GetTransform(), false);
  }
  virtual void Reset() {}

 private:
  static Ref<T> Find() {
    std::string name = ClassName<T>();
    Ref<SceneObject> object = Scenes::FindObject(name);
    if (!object) {
      object = Make();
      object->SetName(name);
      if (!object->GetTransform().Parent()) object->SurviveSceneChanges();
    }
    Ref<T> found = object->template Get<T>();
    return found ? found : object->template Add<T>();
  }

  static Ref<SceneObject> Make() {
    if constexpr (requires { T::kPrefab; }) {
      if (Ref<SceneObject> prefab = Template::Load(T::kPrefab)) {
        Ref<SceneObject> canvas = Scenes::FindObject("PopupCanvas");
        if (!canvas) canvas = Scenes::FindObject("Canvas");
        Ref<SceneObject> made =
            Clone(prefab, {.parent = canvas ? &canvas->GetTransform() : nullptr});
        if (!canvas) return made;
        made->GetTransform().SetLocalScale(Vec3(1));
        made->GetTransform().SetLocalPosition(Vec3(0));
        made->GetTransform().SetSiblingIndex(T::kSiblingIndex);
        return made;
      }
    }
    return SceneObject::CreateRect(ClassName<T>());
  }

  static inline RunStatic<Ref<T>> s_instance;
};

}  // namespace WelkorCommon
