/*
 * Turns event parameters into text, for addresses and for JSON. Text and Typed both visit the
 * variant with Writer and differ in what they do to strings and in the type prefix. Query builds
 * on Typed, while JsonText leaves the formatting to the JSON library.
 */
#include "sdk/analytics/log_values.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/core/number_text.h"
#include "engine/net/web_address.h"

namespace Welkor::LogValues {

namespace {

// Writes a value as text; `text` says what happens to strings.
struct Writer {
  std::string (*text)(const std::string&);

  std::string operator()(const std::string& value) const { return text(value); }
  std::string operator()(bool value) const { return value ? "True" : "False"; }
  std::string operator()(int value) const { return std::to_string(value); }
  std::string operator()(int64_t value) const { return std::to_string(value); }
  std::string operator()(float value) const { return NumberText::Shortest(value); }
  std::string operator()(double value) const { return NumberText::Shortest(value); }
  // Each item goes back through the overloads above, so strings in a list are treated like single
  // ones. An empty list gives an empty text.
  template <class T>
  std::string operator()(const std::vector<T>& items) const {
    std::string joined;
    for (const T& item : items) joined += (*this)(item) + ";";
    if (!joined.empty()) joined.pop_back();
    return joined;
  }
};

// In the order of LogValue's types.
constexpr const char* kPrefixes[] = {"_i", "_f", "_b", "_l", "_d", "",
                                     "_I", "_F", "_B", "_L", "_D", "_S"};
// Typed picks the prefix by the variant's index, so a type added to LogValue needs a prefix at the
// same place.
static_assert(std::size(kPrefixes) == std::variant_size_v<LogValue>);

}  // namespace

std::string Text(const LogValue& value) {
  Writer writer{[](const std::string& text) { return text; }};
  return std::visit(writer, value);
}

std::string Typed(const LogValue& value) {
  // The list {1, 2} becomes "_I1;2".
  return kPrefixes[value.index()] + std::visit(Writer{&Escaped}, value);
}

std::string Escaped(const std::string& text) {
  auto stays = [](char letter) {
    constexpr std::string_view kReserved = "@&;:<>=?\"'/\\!#%+$,{}|^[]`";
    // Bytes outside ASCII fail this range whether char is signed or not, so they are escaped.
    return letter >= 0x20 && letter < 0x7F && kReserved.find(letter) == std::string_view::npos;
  };
  std::string escaped = WebAddress::Escaped(text, stays, "0123456789abcdef");
  // Spaces pass the escaping and become "+" only here; a real plus is reserved and has been
  // escaped by then.
  std::ranges::replace(escaped, ' ', '+');
  return escaped;
}

std::string Query(const LogPairs& pairs) {
  std::vector<std::pair<std::string, const LogValue*>> parameters;
  for (const auto& [key, value] : pairs) {
    // A repeated key keeps its first place but takes the last value: a=1, b=2, a=3 gives
    // "a=_i3&b=_i2".
    auto known =
        std::ranges::find(parameters, key, &std::pair<std::string, const LogValue*>::first);
    if (known == parameters.end())
      parameters.emplace_back(key, &value);
    else
      known->second = &value;
  }
  std::string query;
  for (const auto& [key, value] : parameters)
    query += (query.empty() ? "" : "&") + key + "=" + Typed(*value);
  return query;
}

std::string JsonText(const LogPairs& pairs) {
  nlohmann::ordered_json json = nlohmann::ordered_json::object();
  for (const auto& [key, value] : pairs)
    json[key] = std::visit([](const auto& known) { return nlohmann::ordered_json(known); }, value);
  // Invalid UTF-8 in a string is replaced, where the library's default would throw.
  return json.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

}  // namespace Welkor::LogValues
