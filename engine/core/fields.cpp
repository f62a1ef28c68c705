/*
 * Copies, clones and re-points objects by walking the fields that their Describe lists, and holds
 * the conversions for Color, Quat and Curve::Key. CloneByFields has the registry create an object
 * of the original's class, then CopyFields assigns it field by field. References copied that way
 * still point where the original's do, until RemapObjects walks the copy.
 */
#include "engine/core/fields.h"

#include "engine/core/type_registry.h"

std::string FieldTypeOf<Color>::GetText(const void* value) const { return In(value).ToHex(); }

bool FieldTypeOf<Color>::SetText(void* value, std::string_view text) const {
  std::optional<Color> color = Color::FromHex(text);
  if (color) In(value) = *color;
  return color.has_value();
}

bool FieldTypeOf<Color>::SetFloats(void* value, const float* floats, int count) const {
  if (count != 3 && count != 4) return false;
  // Three floats mean an opaque colour: {1, 0.5, 0} is stored with alpha 1.
  In(value) = {floats[0], floats[1], floats[2], count == 4 ? floats[3] : 1.0f};
  return true;
}

void FieldTypeOf<Quat>::GetFloats(const void* value, float* floats) const {
  const Quat& rotation = In(value);
  floats[0] = rotation.x;
  floats[1] = rotation.y;
  floats[2] = rotation.z;
  floats[3] = rotation.w;
}

// Four numbers come in the order GetFloats writes, but the constructor takes w first: {0, 0, 0, 1}
// gives w = 1. Any other count leaves the field as it was.
bool FieldTypeOf<Quat>::SetFloats(void* value, const float* floats, int count) const {
  if (count == 3)
    In(value) = EulerDegrees({floats[0], floats[1], floats[2]});
  else if (count == 4)
    In(value) = Quat(floats[3], floats[0], floats[1], floats[2]);
  return count == 3 || count == 4;
}

void FieldTypeOf<Curve::Key>::Describe(void* value, Fields& fields) const {
  Curve::Key& key = In(value);
  fields("time", key.time);
  fields("value", key.value);
  fields("inTangent", key.inTangent);
  fields("outTangent", key.outTangent);
}

namespace {

// Notes the type and address of each field without descending into lists or records.
struct Collector : Fields {
  struct Entry {
    const FieldType* type;
    void* value;
  };
  std::vector<Entry> entries;
  void Visit(std::string_view, const FieldType& type, void* value) override {
    entries.push_back({&type, value});
  }
};

class Remapper : public Fields {
 public:
  explicit Remapper(const std::function<Object*(Object*)>& remap) : _remap(remap) {}

  void Visit(std::string_view, const FieldType& type, void* value) override {
    switch (type.kind) {
      case FieldKind::Object:
        if (Object* object = type.GetObject(value)) {
          Object* other = _remap(object);
          if (other != object) type.SetObject(value, other);
        }
        break;
      case FieldKind::List:
        // Skips lists of numbers, texts and the like, where no element can lead to a reference.
        if (!CanPoint(type.Element())) break;
        for (size_t i = 0; i < type.Size(value); ++i) Visit({}, type.Element(), type.At(value, i));
        break;
      case FieldKind::Map:
        if (!CanPoint(type.Element())) break;
        type.ForEach(
            value, [&](const std::string&, void* element) { Visit({}, type.Element(), element); });
        break;
      case FieldKind::Optional:
        if (void* inner = type.Value(value)) Visit({}, type.Element(), inner);
        break;
      case FieldKind::Record: type.Describe(value, *this); break;
      case FieldKind::Owned:
        // An owned object is part of the copy, so the walk goes on through its fields. One that is
        // merely referenced isn't entered.
        if (Object* object = type.GetObject(value)) object->Describe(*this);
        break;
      default: break;
    }
  }

 private:
  static bool CanPoint(const FieldType& type) {
    // Relies on the order of FieldKind: List and the kinds after it may hold references further
    // down.
    return type.kind == FieldKind::Object || type.kind >= FieldKind::List;
  }
  const std::function<Object*(Object*)>& _remap;
};

}  // namespace

void CopyFields(Object& to, Object& from) {
  Collector source, target;
  from.Describe(source);
  to.Describe(target);
  // Entry i must be the same field on both sides, so Describe has to list the fields in the same
  // order for both objects.
  for (size_t i = 0; i < std::min(source.entries.size(), target.entries.size()); ++i)
    source.entries[i].type->Copy(target.entries[i].value, source.entries[i].value);
}

std::unique_ptr<Object> CloneByFields(Object& original) {
  const TypeInfo* info = TypeRegistry::Of(original);
  std::unique_ptr<Object> copy = info ? info->Create() : nullptr;
  if (copy) CopyFields(*copy, original);
  return copy;
}

void RemapObjects(const std::function<void(Fields&)>& describe,
                  const std::function<Object*(Object*)>& remap) {
  Remapper remapper(remap);
  describe(remapper);
}
