#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace Welkor {

// The value of one parameter of an event.
using LogValue = std::variant<int, float, bool, int64_t, double, std::string, std::vector<int>,
                              std::vector<float>, std::vector<bool>, std::vector<int64_t>,
                              std::vector<double>, std::vector<std::string>>;
using LogPairs = std::vector<std::pair<std::string, LogValue>>;

namespace LogValues {

std::string Text(const LogValue& value);   // "1.5", "True", the items of a list joined by ";"
std::string Typed(const LogValue& value);  // for addresses: "_f1.5"; a text is only escaped
std::string Escaped(const std::string& text);
// Of equal keys the last one counts.
std::string Query(const LogPairs& pairs);     // "a=_i1&b=x"
std::string JsonText(const LogPairs& pairs);  // {"a":1,"b":"x"}

}  // namespace LogValues

}  // namespace Welkor
