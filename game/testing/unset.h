#pragma once

#include <gtest/gtest.h>

#include "engine/scene/template.h"

namespace Game {

// Empties fields of a template, as if its author had left them out. Copies made later lack them.
//   Unset<Gacha_Box_Popup>("gacha/popup.template.json", {"_txtName"});
template <class T>
void Unset(const std::string& file, std::vector<std::string_view> names) {
  struct Walk : Fields {
    std::vector<std::string_view> names;
    void Visit(std::string_view name, const FieldType& type, void* value) override {
      if (std::erase(names, name)) type.SetObject(value, nullptr);
    }
  } walk;
  walk.names = std::move(names);
  Template::Load(file)->GetInChildren<T>(true)->Describe(walk);
  for (std::string_view name : walk.names) ADD_FAILURE() << file << " has no " << name;
}

}  // namespace Game
