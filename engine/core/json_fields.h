#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/core/fields.h"

using Json = nlohmann::ordered_json;

// Converts between JSON text and anything with a Describe. Equal content gives equal text; numbers
// come back exactly, infinity included. Include <nlohmann/json.hpp> only in .cpp files.
namespace JsonFields {

using DescribeFunction = std::function<void(Fields&)>;

template <class T>
DescribeFunction Describing(T& thing) {
  return [&thing](Fields& fields) { thing.Describe(fields); };
}

Json Write(const DescribeFunction& describe);
std::string WriteText(const DescribeFunction& describe, int indent = 2);

struct Problem {
  std::string field;    // "worlds[2].price"
  std::string message;  // "takes a number"
};

// How a file names the objects and assets its fields point to.
struct Sources {
  std::function<Object*(const std::string& reference, const FieldType& wanted)> findObject;
  std::function<Shared<Asset>(const std::string& path)> loadAsset;
  // The existing name most similar to a broken reference, for the message.
  std::function<std::string(const std::string& reference, FieldKind kind)> nearest;
};

enum class Unknown { Skip, Report };  // fields that the class does not have

// Sets the fields that the JSON has and keeps the others. A bad field does not affect the others.
std::vector<Problem> Read(const Json& json, const DescribeFunction& describe, Unknown unknown,
                          const Sources& sources = {});
// A text that is no JSON object at all gives one problem without a field name.
std::vector<Problem> ReadText(std::string_view text, const DescribeFunction& describe,
                              Unknown unknown, const Sources& sources = {});

// The class that {"type": "..."} names; empty when it names none.
std::string TypeNameIn(const Json& json);

// "; the nearest is 'x'", or nothing when there is no other name to offer.
std::string NearestHint(std::string_view wanted, std::string_view nearest);

// The text in the bytes of a file, for the functions here.
inline std::string_view TextIn(const std::vector<uint8_t>& file) {
  return {reinterpret_cast<const char*>(file.data()), file.size()};
}

// Parses a text; on failure returns a null value and says where it broke.
Json Parse(std::string_view text, std::string& error);
// The same with sorted names, for data from outside: keeping the order of names means comparing
// each one with all before it, and there may be a hundred thousand.
Json ParseSorted(std::string_view text, std::string& error);

}  // namespace JsonFields
