/*
 * Turns described objects into JSON and back. Both directions hand a Fields visitor to the
 * object's Describe: Writer adds each visited field to a JSON object, and Reader looks each one up
 * by name and sets it. WriteValue and ReadValue switch on the kind of the field and call
 * themselves for lists, maps, optionals, records and owned objects. Reading collects problems with
 * the path of the field and goes on, so the rest still gets its values. Texts pass a limit on size
 * and depth in Parsed before the recursive code sees them.
 */
#include "engine/core/json_fields.h"

#include <cmath>
#include <limits>

#include <nlohmann/json.hpp>

#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"

namespace JsonFields {
namespace {

// JSON has no such numbers, so they are written as these words.
constexpr std::string_view kInfinityWord = "Infinity", kMinusInfinity = "-Infinity", kNaN = "NaN";

// A float widened to double would show digits it never had: 0.1f is 0.10000000149011612. So the
// shortest text, "0.1", is read back as a double and used if narrowing it gives the same float;
// otherwise the widened value is written, which is longer but exact.
Json NumberToJson(double value, bool isDouble) {
  if (std::isnan(value)) return kNaN;
  if (std::isinf(value)) return value > 0 ? kInfinityWord : kMinusInfinity;
  if (isDouble) return value;
  // The shortest text of the float, unless reading it through a double would round twice.
  float narrow = static_cast<float>(value);
  double shown = *NumberText::Parse(NumberText::Shortest(narrow));
  return static_cast<float>(shown) == narrow ? shown : value;
}

Json WriteValue(const FieldType& type, void* value);

// Describe takes a mutable object for both directions, hence the void pointer, but writing only
// reads through it.
class Writer : public Fields {
 public:
  Json json = Json::object();
  void Visit(std::string_view name, const FieldType& type, void* value) override {
    json[std::string(name)] = WriteValue(type, value);
  }
};

// Has to stay in step with Reader::ReadValue: whatever form a kind gets here must be accepted
// there.
Json WriteValue(const FieldType& type, void* value) {
  switch (type.kind) {
    // The comparison yields a JSON true or false; without it the field would be written as a
    // number.
    case FieldKind::Bool: return type.GetInteger(value) != 0;
    case FieldKind::Integer: return type.GetInteger(value);
    case FieldKind::Float: return NumberToJson(type.GetFloat(value), type.IsDouble());
    // Invalid bytes are repaired here, since JSON text has to be valid UTF-8.
    case FieldKind::Text: return Utf8::Repaired(type.GetText(value));
    case FieldKind::Coded: return type.GetText(value);
    case FieldKind::Floats: {
      float floats[4];
      type.GetFloats(value, floats);
      Json list = Json::array();
      for (int i = 0; i < type.FloatCount(); ++i)
        list.push_back(NumberToJson(static_cast<double>(floats[i]), false));
      return list;
    }
    case FieldKind::Object: return nullptr;  // lives in its scene, not in a file
    case FieldKind::Asset: {
      // An asset without a path is written by its name. An empty field, or an object that is no
      // asset, becomes null.
      auto* asset = dynamic_cast<Asset*>(type.GetObject(value));
      return asset ? Json(asset->Path().empty() ? asset->Name() : asset->Path()) : Json();
    }
    case FieldKind::List: {
      Json list = Json::array();
      for (size_t i = 0; i < type.Size(value); ++i)
        list.push_back(WriteValue(type.Element(), type.At(value, i)));
      return list;
    }
    case FieldKind::Map: {
      Json::object_t map;
      type.ForEach(value, [&](const std::string& key, void* element) {
        // Appends without searching the earlier keys, which assigning by name would do in an
        // ordered object. The entries keep the order in which ForEach gives them.
        map.emplace_back(Utf8::Repaired(key), WriteValue(type.Element(), element));
      });
      return map;
    }
    case FieldKind::Optional: {
      // An absent value becomes null, which ReadOptional turns back into an absent one.
      void* inner = type.Value(value);
      return inner ? WriteValue(type.Element(), inner) : Json();
    }
    case FieldKind::Record: {
      Writer writer;
      type.Describe(value, writer);
      return std::move(writer.json);
    }
    case FieldKind::Owned: {
      Object* object = type.GetObject(value);
      if (!object) return nullptr;
      Writer writer;
      const TypeInfo* info = TypeRegistry::Of(*object);
      // Set before Describe runs, so "type" stands first in the text. ReadOwned needs it to know
      // which class to create.
      writer.json["type"] = info ? info->FullName() : "";
      object->Describe(writer);
      return std::move(writer.json);
    }
  }
  return nullptr;
}

// Undoes NumberToJson, so the three words are compared before the text is parsed as an ordinary
// number.
std::optional<double> ToNumber(const Json& json) {
  if (json.is_number()) return json.get<double>();
  if (!json.is_string()) return std::nullopt;
  const std::string& text = json.get_ref<const std::string&>();
  if (text == kInfinityWord) return std::numeric_limits<double>::infinity();
  if (text == kMinusInfinity) return -std::numeric_limits<double>::infinity();
  if (text == kNaN) return std::numeric_limits<double>::quiet_NaN();
  return NumberText::Parse(text);
}

// Sent and stored data may carry numbers and truth values as text.
std::optional<int64_t> ToInteger(const Json& json) {
  // Unsigned numbers above the signed range would turn negative in the conversion on the next
  // line.
  if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t{INT64_MAX}) return std::nullopt;
  if (json.is_number_integer()) return json.get<int64_t>();
  if (json.is_string()) {
    const std::string& text = json.get_ref<const std::string&>();
    int64_t whole = 0;
    // Whole numbers in text are read directly, because a double would turn 9007199254740993 into
    // 9007199254740992. The whole text must be used up; otherwise it gets a second chance as a
    // decimal number below.
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), whole);
    if (error == std::errc() && end == text.data() + text.size()) return whole;
  }
  std::optional<double> number = ToNumber(json);
  // Accepts 1e3 as 1000 but refuses 1.5. NaN fails the comparison with its own floor, and infinity
  // fails the limit. The limit lies just under 2^63, about 9.223e18, so the cast below can't
  // overflow.
  if (!number || *number != std::floor(*number) || std::abs(*number) >= 9.2e18) return std::nullopt;
  return static_cast<int64_t>(*number);
}

std::optional<bool> ToBool(const Json& json) {
  if (json.is_boolean()) return json.get<bool>();
  if (json == "true" || json == "True") return true;
  if (json == "false" || json == "False") return false;
  std::optional<int64_t> number = ToInteger(json);
  // Only 0 and 1 count as truth values, also as text; 2 is refused and not taken for true.
  if (!number || (*number != 0 && *number != 1)) return std::nullopt;
  return *number == 1;
}

// Serves one reading: the problems pile up in it across all levels. It keeps only a reference to
// the sources, so these must outlive it.
class Reader {
 public:
  Reader(Unknown unknown, const Sources& sources) : _unknown(unknown), _sources(sources) {}

  std::vector<Problem> problems;

  // Describe has to run before the search for unknown keys, since that is what fills the list of
  // names the class has. A value that is no object leaves all fields as they were.
  void ReadObject(const Json& json, const std::string& path, const DescribeFunction& describe) {
    if (!json.is_object()) return Bad(path, "takes an object in braces");
    FieldSetter setter(*this, json, path);
    describe(setter);
    if (_unknown == Unknown::Skip) return;
    for (const auto& [key, value] : json.items()) {
      // "type" is read by ReadOwned and is no field. Keys that begin with "//" can hold remarks.
      if (key == "type" || key.starts_with("//")) continue;
      if (std::ranges::find(setter.seen, key) == setter.seen.end())
        Bad(Join(path, key),
            "no such field; the nearest is '" + TypeRegistry::Nearest(key, setter.seen) + "'");
    }
  }

 private:
  class FieldSetter : public Fields {
   public:
    FieldSetter(Reader& reader, const Json& json, const std::string& path)
        : _reader(reader), _json(json), _path(path) {}
    std::vector<std::string> seen;

    void Visit(std::string_view name, const FieldType& type, void* value) override {
      // Noted even when the JSON lacks the field, so that it can be offered as the nearest name
      // for a misspelt key.
      seen.emplace_back(name);
      auto found = _json.find(std::string(name));
      if (found != _json.end()) _reader.ReadValue(*found, Join(_path, name), type, value);
    }

   private:
    Reader& _reader;
    const Json& _json;
    const std::string& _path;
  };

  // Builds paths such as "worlds[2].price"; at the top level the path is empty and no dot is put
  // in front.
  static std::string Join(const std::string& path, std::string_view name) {
    return path.empty() ? std::string(name) : path + "." + std::string(name);
  }
  void Bad(const std::string& path, std::string message) {
    problems.push_back({path, std::move(message)});
  }
  void NotFound(const std::string& path, const std::string& text, const FieldType& type) {
    std::string nearest = _sources.nearest ? _sources.nearest(text, type.kind) : "";
    Bad(path, "finds no " + type.typeName + " at '" + text + "'" + NearestHint(text, nearest));
  }
  void UnknownText(const std::string& path, const std::string& text, const FieldType& type) {
    std::vector<std::string> known = type.KnownTexts();
    Bad(path,
        "'" + text + "' is no " + type.typeName +
            (known.empty() ? "" : "; the nearest is '" + TypeRegistry::Nearest(text, known) + "'"));
  }

  void ReadValue(const Json& json, const std::string& path, const FieldType& type, void* value) {
    switch (type.kind) {
      case FieldKind::Bool:
        if (auto read = ToBool(json))
          type.SetInteger(value, *read);
        else
          Bad(path, "takes true or false");
        return;
      case FieldKind::Integer: {
        auto read = ToInteger(json);
        // Two checks: ToInteger refuses what is not whole, and SetInteger refuses what the type of
        // the field can't hold.
        if (!read || !type.SetInteger(value, *read)) Bad(path, "takes a whole number in range");
        return;
      }
      case FieldKind::Float:
        if (auto read = ToNumber(json))
          type.SetFloat(value, *read);
        else
          Bad(path, "takes a number");
        return;
      case FieldKind::Text:
        if (json.is_string())
          return TakeText(json.get_ref<const std::string&>(), path, type, value);
        // A number or truth value is taken as its JSON text, so 5 becomes "5" and true becomes
        // "true".
        if (json.is_number() || json.is_boolean()) return TakeText(json.dump(), path, type, value);
        return Bad(path, "takes a text");
      case FieldKind::Coded: return ReadCoded(json, path, type, value);
      case FieldKind::Floats: return ReadFloats(json, path, type, value);
      case FieldKind::Object: return ReadObjectPath(json, path, type, value);
      case FieldKind::Asset: return ReadAssetPath(json, path, type, value);
      case FieldKind::List: return ReadList(json, path, type, value);
      case FieldKind::Map: return ReadMap(json, path, type, value);
      case FieldKind::Optional: return ReadOptional(json, path, type, value);
      case FieldKind::Record:
        ReadObject(json, path, [&](Fields& fields) { type.Describe(value, fields); });
        return;
      case FieldKind::Owned: return ReadOwned(json, path, type, value);
    }
  }

  void TakeText(const std::string& text, const std::string& path, const FieldType& type,
                void* value) {
    if (!type.SetText(value, text)) UnknownText(path, text, type);
  }

  void ReadCoded(const Json& json, const std::string& path, const FieldType& type, void* value) {
    if (json.is_number_integer()) {
      if (!type.SetInteger(value, json.get<int64_t>())) UnknownText(path, json.dump(), type);
    } else if (json.is_string()) {
      const std::string& text = json.get_ref<const std::string&>();
      auto number = ToInteger(json);
      // The text is tried as a name first and only then as a number, so "20" works too if no name
      // matches it.
      if (!type.SetText(value, text) && !(number && type.SetInteger(value, *number)))
        UnknownText(path, text, type);
    } else {
      Bad(path, "takes a name");
    }
  }

  void ReadFloats(const Json& json, const std::string& path, const FieldType& type, void* value) {
    if (json.is_string()) {
      if (!type.SetText(value, json.get_ref<const std::string&>())) Bad(path, "takes numbers");
      return;
    }
    // The numbers are gathered here first, so one bad element leaves the field untouched instead
    // of half changed. The size check keeps the loop within the four places.
    float floats[4];
    if (!json.is_array() || json.size() > 4) return Bad(path, "takes a short list of numbers");
    for (size_t i = 0; i < json.size(); ++i) {
      std::optional<double> number = ToNumber(json[i]);
      if (!number) return Bad(path, "takes numbers only");
      floats[i] = static_cast<float>(*number);
    }
    if (!type.SetFloats(value, floats, static_cast<int>(json.size())))
      Bad(path, "takes " + std::to_string(type.FloatCount()) + " numbers");
  }

  void ReadObjectPath(const Json& json, const std::string& path, const FieldType& type,
                      void* value) {
    if (json.is_null()) {
      type.SetObject(value, nullptr);
      return;
    }
    if (!json.is_string() || !_sources.findObject) return Bad(path, "takes the path of an object");
    const std::string& text = json.get_ref<const std::string&>();
    Object* object = _sources.findObject(text, type);
    // SetObject can refuse an object that was found, so an object of the wrong type is reported
    // like a missing one.
    if (!object || !type.SetObject(value, object)) NotFound(path, text, type);
  }

  void ReadAssetPath(const Json& json, const std::string& path, const FieldType& type,
                     void* value) {
    if (json.is_null()) {
      type.SetAsset(value, nullptr);
      return;
    }
    if (!json.is_string() || !_sources.loadAsset) return Bad(path, "takes the path of a file");
    const std::string& text = json.get_ref<const std::string&>();
    Shared<Asset> asset = _sources.loadAsset(text);
    if (asset && type.SetAsset(value, asset)) return;
    type.SetStandIn(value);
    NotFound(path, text, type);
  }

  void ReadList(const Json& json, const std::string& path, const FieldType& type, void* value) {
    if (!json.is_array()) return Bad(path, "takes a list in brackets");
    // Comes after the check for a list, so a value of the wrong form keeps the old elements, while
    // a list replaces them all.
    type.Clear(value);
    for (size_t i = 0; i < json.size(); ++i) {
      size_t before = problems.size();
      ReadValue(json[i], path + "[" + std::to_string(i) + "]", type.Element(), type.Append(value));
      // If no object could be made, the new element is taken off again, so a failed one leaves no
      // empty entry. An explicit null causes no problem and stays, and so does an object that only
      // has some bad fields.
      if (type.Element().kind == FieldKind::Owned && problems.size() > before &&
          !type.Element().GetObject(type.At(value, type.Size(value) - 1)))
        type.RemoveLast(value);
    }
  }

  void ReadMap(const Json& json, const std::string& path, const FieldType& type, void* value) {
    if (!json.is_object()) return Bad(path, "takes an object in braces");
    type.Clear(value);
    for (const auto& [key, element] : json.items()) {
      // Put gives null for a key that the key type of the map can't take, such as a word where
      // numbers are expected.
      if (void* place = type.Put(value, key)) {
        ReadValue(element, Join(path, key), type.Element(), place);
        // Whoever walks the map expects a value in each entry.
        if (type.Element().kind == FieldKind::Optional && !type.Element().Value(place))
          type.Remove(value, key);
      } else {
        Bad(Join(path, key), "is not a key here");
      }
    }
  }

  void ReadOptional(const Json& json, const std::string& path, const FieldType& type, void* value) {
    if (json.is_null()) {
      type.Clear(value);
      return;
    }
    bool isNew = !type.Value(value);
    // Marks where the problems of this value begin. If a new value's first problem has the path
    // "maybe", nothing could be read and it is cleared; with "maybe.weight" only a part failed and
    // the record stays. A value that was there before is never cleared for a problem.
    size_t before = problems.size();
    ReadValue(json, path, type.Element(), isNew ? type.MakeValue(value) : type.Value(value));
    // A value that could not be read at all is removed again; a record keeps the fields that
    // could be.
    if (isNew && problems.size() > before && problems[before].field == path) type.Clear(value);
  }

  void ReadOwned(const Json& json, const std::string& path, const FieldType& type, void* value) {
    if (json.is_null()) {
      type.Own(value, nullptr);
      return;
    }
    std::string name = TypeNameIn(json);
    const TypeInfo* info = TypeRegistry::Find(name);
    std::unique_ptr<Object> object = info ? info->Create() : nullptr;
    if (!object)
      return Bad(path, "'" + name + "' is no class that fits here; the nearest is '" +
                           TypeRegistry::NearestName(name) + "'");
    // Taken before the move, because the pointer is empty afterwards and the fields are still to
    // be read.
    Object& made = *object;
    // The class is checked before any field is read, so the fields of an unfitting class don't add
    // problems of their own.
    if (!type.Own(value, std::move(object)))
      return Bad(path, "'" + name + "' is no " + type.typeName);
    ReadObject(json, path, Describing(made));
  }

  Unknown _unknown;
  const Sources& _sources;
};

// Reading and copying are recursive: deeper texts could overflow the stack.
constexpr int kMostLevels = 100;
constexpr size_t kLongestText = 4 << 20;  // once read, a text can take 80 times its memory

// The outermost list is asked with 100 levels, the hundredth with 1, and one inside that with 0,
// which ends the search. So the check itself never goes deeper than the limit, however deep the
// text is.
template <class AnyJson>
bool IsDeeperThan(int levels, const AnyJson& json) {
  if (!json.is_structured()) return false;
  return levels == 0 || std::ranges::any_of(json, [&](const AnyJson& inner) {
           return IsDeeperThan(levels - 1, inner);
         });
}

template <class AnyJson>
AnyJson Parsed(std::string_view text, std::string& error) {
  if (text.size() > kLongestText) {
    error = "the text is larger than 4 MB";
    return nullptr;
  }
  try {
    // The arguments mean no callback, exceptions on failure, and comments allowed in the text.
    AnyJson json = AnyJson::parse(text, nullptr, true, true);
    if (!IsDeeperThan(kMostLevels, json)) return json;
    error = "lists and objects are nested more than 100 levels deep";
    return nullptr;
  } catch (const typename AnyJson::exception& failure) {
    error = failure.what();
    return nullptr;
  }
}

}  // namespace

Json Write(const DescribeFunction& describe) {
  Writer writer;
  describe(writer);
  return std::move(writer.json);
}

std::string WriteText(const DescribeFunction& describe, int indent) {
  // Coded texts and names aren't repaired earlier, so invalid bytes in them are replaced here; by
  // default dump would throw.
  return Write(describe).dump(indent, ' ', false, Json::error_handler_t::replace);
}

std::vector<Problem> Read(const Json& json, const DescribeFunction& describe, Unknown unknown,
                          const Sources& sources) {
  Reader reader(unknown, sources);
  reader.ReadObject(json, "", describe);
  return std::move(reader.problems);
}

std::vector<Problem> ReadText(std::string_view text, const DescribeFunction& describe,
                              Unknown unknown, const Sources& sources) {
  std::string error;
  Json json = ParseSorted(text, error);
  // Tests the error and not the value, since the text "null" parses to the same null that a
  // failure returns.
  if (!error.empty()) return {{"", error}};
  return Read(json, describe, unknown, sources);
}

std::string TypeNameIn(const Json& json) {
  if (!json.is_object()) return "";
  auto found = json.find("type");
  return found != json.end() && found->is_string() ? found->get<std::string>() : "";
}

std::string NearestHint(std::string_view wanted, std::string_view nearest) {
  // The names can be equal when the thing exists but has the wrong type; offering the same name
  // again would help nobody.
  if (nearest.empty() || nearest == wanted) return "";
  return "; the nearest is '" + std::string(nearest) + "'";
}

Json Parse(std::string_view text, std::string& error) { return Parsed<Json>(text, error); }
// The result is converted to the ordered type on return. That conversion copies recursively, so it
// relies on the depth check having passed.
Json ParseSorted(std::string_view text, std::string& error) {
  return Parsed<nlohmann::json>(text, error);
}

}  // namespace JsonFields
