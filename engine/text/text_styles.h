#pragma once

#include <string>
#include <string_view>

class Fields;

// Named pairs of markup: <style="shoes">+25</style> writes the opening part, +25 and the closing
// part. Most of them are a picture in line with the text: <sprite="images/shoes.png">.
// Read from text/styles.json; the game can add its own.
class TextStyles {
 public:
  struct Style {
    std::string opening, closing;
    void Describe(Fields& fields);
  };
  static const Style* Find(std::string_view name);  // none for an unknown name
  static void Set(const std::string& name, Style style);
};
