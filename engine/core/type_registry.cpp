/*
 * Keeps the registered classes and finds them by full name, short name or C++ type. Add fills
 * three maps; the one by full name owns the TypeInfo objects and the other two point into it. A
 * class stores its bases only as type indexes, which are looked up at each query, so a class may
 * be registered before its base. For names that are not found, an edit distance picks the closest
 * known one.
 */
#include "engine/core/type_registry.h"

#include <cstdlib>
#include <unordered_map>

#include "engine/core/log.h"
#include "engine/core/number_text.h"

namespace {

struct Types {
  std::map<std::string, std::unique_ptr<TypeInfo>, std::less<>> byFullName;
  std::map<std::string, const TypeInfo*, std::less<>> byShortName;  // none: several have it
  std::unordered_map<std::type_index, const TypeInfo*> byType;
};
// Made by the first registration, whatever file that is in.
Types& AllTypes() {
  static Types& types = *new Types;
  return types;
}

// Counts the insertions, deletions and replacements that turn a into b, ignoring case: "Popup" and
// "popop" give 1. One row is enough, since diagonal saves the value of the previous row that the
// last step overwrote.
size_t EditDistance(std::string_view a, std::string_view b) {
  std::vector<size_t> row(b.size() + 1);
  for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
  for (size_t i = 1; i <= a.size(); ++i) {
    size_t diagonal = row[0];
    row[0] = i;
    for (size_t j = 1; j <= b.size(); ++j) {
      size_t changed = diagonal + (std::tolower(a[i - 1]) != std::tolower(b[j - 1]));
      diagonal = row[j];
      row[j] = std::min({row[j] + 1, row[j - 1] + 1, changed});
    }
  }
  return row.back();
}

}  // namespace

std::string_view TypeInfo::ShortName() const {
  // Without a dot rfind gives npos, and npos + 1 wraps to 0, so the whole name is returned.
  return std::string_view(_fullName).substr(_fullName.rfind('.') + 1);
}

std::unique_ptr<Object> TypeInfo::Create() const { return _create ? _create() : nullptr; }

bool TypeInfo::IsA(const TypeInfo& base) const {
  if (this == &base) return true;
  // An unregistered base ends its branch: the classes above it are not reached.
  for (std::type_index type : _bases) {
    const TypeInfo* info = TypeRegistry::Find(type);
    if (type == base._type || (info && info->IsA(base))) return true;
  }
  return false;
}

const TypeInfo::Operation* TypeInfo::FindOperation(std::string_view name) const {
  // The class's own operation hides one of the same name in a base; the bases follow depth first,
  // in their registered order.
  if (auto found = _operations.find(name); found != _operations.end()) return &found->second;
  for (std::type_index type : _bases)
    if (const TypeInfo* base = TypeRegistry::Find(type))
      if (const Operation* operation = base->FindOperation(name)) return operation;
  return nullptr;
}

std::vector<std::string> TypeInfo::OperationNames() const {
  std::vector<std::string> names;
  // A name that both a class and its base have is listed twice.
  for (const auto& [name, operation] : _operations) names.push_back(name);
  for (std::type_index type : _bases)
    if (const TypeInfo* base = TypeRegistry::Find(type))
      for (std::string& name : base->OperationNames()) names.push_back(std::move(name));
  return names;
}

TypeInfo& TypeInfo::AddOperation(std::string name, Operation operation) {
  _operations[std::move(name)] = std::move(operation);
  return *this;
}

std::string TypeInfo::ToText(const OperationArgument& given) {
  if (auto* text = std::get_if<std::string>(&given)) return *text;
  if (auto* number = std::get_if<int64_t>(&given)) return std::to_string(*number);
  if (auto* number = std::get_if<double>(&given)) return NumberText::Shortest(*number);
  if (auto* truth = std::get_if<bool>(&given)) return *truth ? "true" : "false";
  return {};
}

double TypeInfo::ToNumber(const OperationArgument& given) {
  if (auto* number = std::get_if<int64_t>(&given)) return static_cast<double>(*number);
  if (auto* number = std::get_if<double>(&given)) return *number;
  if (auto* truth = std::get_if<bool>(&given)) return *truth;
  // Text that does not parse as a number gives 0.
  if (auto* text = std::get_if<std::string>(&given))
    return *text == "true" ? 1 : NumberText::Parse(*text).value_or(0);
  return 0;
}

Object* TypeInfo::ToObject(const OperationArgument& given) {
  auto* object = std::get_if<Ref<Object>>(&given);
  return object ? object->Get() : nullptr;
}

TypeInfo& TypeRegistry::Add(std::string fullName, std::type_index type,
                            std::vector<std::type_index> bases,
                            std::function<std::unique_ptr<Object>()> create) {
  // The lookup creates an empty slot for a new name, so a filled one means the name is taken.
  auto& slot = AllTypes().byFullName[fullName];
  if (slot) {
    Log::Error("two classes are registered as " + fullName);
    std::abort();
  }
  slot = std::make_unique<TypeInfo>();
  slot->_fullName = std::move(fullName);
  slot->_type = type;
  slot->_bases = std::move(bases);
  slot->_create = std::move(create);
  AllTypes().byType[type] = slot.get();
  // ShortName reads _fullName, which must be set by now. After "A.Panel" and "B.Panel", the entry
  // "Panel" stays null for good, and only the full names find the two classes.
  auto [known, isNew] = AllTypes().byShortName.emplace(slot->ShortName(), slot.get());
  if (!isNew) known->second = nullptr;
  return *slot;
}

const TypeInfo* TypeRegistry::Find(std::string_view name) {
  auto& types = AllTypes();
  if (auto found = types.byFullName.find(name); found != types.byFullName.end())
    return found->second.get();
  auto found = types.byShortName.find(name);
  return found == types.byShortName.end() ? nullptr : found->second;
}

const TypeInfo* TypeRegistry::Find(std::type_index type) {
  auto found = AllTypes().byType.find(type);
  return found == AllTypes().byType.end() ? nullptr : found->second;
}

std::vector<const TypeInfo*> TypeRegistry::All() {
  std::vector<const TypeInfo*> all;
  for (const auto& [name, info] : AllTypes().byFullName) all.push_back(info.get());
  return all;
}

std::string TypeRegistry::NearestName(std::string_view name) {
  std::vector<std::string> names;
  for (const auto& [fullName, info] : AllTypes().byFullName) {
    // A short name shared by several classes reaches this point too; the answer is then the first
    // full name in sorted order.
    if (info->ShortName() == name) return fullName;  // one of several classes with this short name
    names.push_back(fullName);
  }
  for (const auto& [shortName, info] : AllTypes().byShortName)
    if (info) names.push_back(shortName);
  return Nearest(name, names);
}

std::string TypeRegistry::Nearest(std::string_view name, const std::vector<std::string>& known) {
  std::string nearest;
  size_t best = SIZE_MAX;
  // Of equally near names the first in the list wins. There is no limit on the distance, so only
  // an empty list gives an empty result.
  for (const std::string& candidate : known)
    if (size_t distance = EditDistance(name, candidate); distance < best) {
      best = distance;
      nearest = candidate;
    }
  return nearest;
}
