/*
 * Turns a string with tags into plain characters, a list of looks and, for each character, the
 * index of its look. Read walks through the string and offers whatever stands in angle brackets to
 * Apply. An accepted tag changes the stack of open tags and vanishes; a refused one is read on as
 * ordinary characters. Styles and their endings are markup themselves and go through Read again,
 * one level deeper.
 */
#include <charconv>
#include <optional>

#include "engine/core/resources.h"
#include "engine/core/utf8.h"
#include "engine/render/sprite.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_styles.h"

namespace {

constexpr int kDeepestStyle = 4;  // a style that names itself ends here
constexpr char32_t kPictureCharacter = 0xFFFC;

struct Tag {
  std::string_view name, value;
  bool closes = false;
};

// "size=40" gives the name size and the value 40, and "/b" closes b. Quotes go only when both are
// there. The name and value point into the string being read.
std::optional<Tag> ReadTag(std::string_view inside) {
  Tag tag;
  if (inside.starts_with('/')) {
    tag.closes = true;
    inside.remove_prefix(1);
  }
  size_t equals = inside.find('=');
  tag.name = inside.substr(0, equals);
  if (equals != std::string_view::npos) {
    tag.value = inside.substr(equals + 1);
    if (tag.value.size() >= 2 && tag.value.front() == '"' && tag.value.back() == '"')
      tag.value = tag.value.substr(1, tag.value.size() - 2);
  }
  return tag.name.empty() ? std::nullopt : std::optional(tag);
}

class Reader {
 public:
  Reader(float size, bool bold) {
    TextLook look;
    look.size = size;
    look.bold = bold;
    // The bottom of the stack is the look of the whole text. Close never removes it, so there is
    // always a look to go back to.
    _open.push_back({"", look, {}});
    _text.looks.push_back(look);
  }

  void Read(std::string_view content, int depth) {
    size_t at = 0;
    while (at < content.size()) {
      if (content[at] == '<') {
        size_t end = content.find('>', at + 1);
        // Up to 126 characters fit between the brackets. In "1 < 2 <b>" the first bracket pairs
        // with the last one and is refused as a tag; only that one character is then put down, so
        // the <b> is still found.
        if (end != std::string_view::npos && end - at < 128) {
          std::optional<Tag> tag = ReadTag(content.substr(at + 1, end - at - 1));
          if (tag && Apply(*tag, depth)) {
            at = end + 1;
            continue;
          }
        }
      }
      char32_t character = Utf8::Next(content, at);
      // Leaves one line break where lines end in "\r\n".
      if (character == '\r') continue;
      Put(character == '\t' ? U' ' : character);
    }
  }

  MarkedText Take() { return std::move(_text); }

 private:
  struct Open {
    // Set from literals only, so it outlives the string that was read.
    std::string_view name;
    TextLook look;
    std::string closing;  // markup that a style writes at its end
  };

  void Put(char32_t character) {
    _text.characters += character;
    // Grows together with the characters, one entry for each.
    _text.lookOf.push_back(static_cast<uint16_t>(_look));
  }

  void Use(const TextLook& look) {
    // Keeps the greatest index at 0xFFFE, which fits the 16 bits of lookOf. Once the list is full,
    // the text goes on in the look it has.
    if (_text.looks.size() >= 0xFFFF) return;
    _look = _text.looks.size();
    _text.looks.push_back(look);
  }

  bool Push(std::string_view name, TextLook look, std::string closing = {}) {
    _open.push_back({name, look, std::move(closing)});
    Use(look);
    return true;
  }

  // Ends the innermost open tag of this name; tags opened inside it stay open.
  bool Close(std::string_view name, int depth) {
    for (size_t i = _open.size(); i-- > 1;) {
      if (_open[i].name != name) continue;
      std::string closing = _open[i].closing;
      TextLook before = _open[i - 1].look;
      _open.erase(_open.begin() + static_cast<ptrdiff_t>(i));
      // Tags opened inside lose only what the closed tag had set. In "<b><size=40>x</b>y" the y
      // keeps size 40 and is no longer bold.
      for (size_t inner = i; inner < _open.size(); ++inner) {
        TextLook& look = _open[inner].look;
        if (name == "b") look.bold = before.bold;
        if (name == "i") look.italic = before.italic;
        if (name == "size") look.size = before.size;
        if (name == "color") look.hasColor = before.hasColor, look.color = before.color;
        if (name == "rainbow") look.effect = before.effect;
      }
      Use(_open.back().look);
      // Read after the entry is gone, so a closing that itself holds </style> cannot end the same
      // style again.
      if (!closing.empty() && depth < kDeepestStyle) Read(closing, depth + 1);
      return true;
    }
    return true;  // a stray end of a known tag is not shown
  }

  // Returns false for an unknown tag, which then shows as typed.
  bool Apply(const Tag& tag, int depth) {
    static constexpr std::string_view known[] = {"b", "i", "color", "size", "style", "rainbow"};
    if (tag.closes) {
      for (std::string_view name : known)
        if (tag.name == name) return Close(name, depth);
      return false;
    }
    TextLook look = _open.back().look;
    // The comma sets the look first and then pushes it. A value, as in <b=1>, makes the tag
    // unknown.
    if (tag.name == "b" && tag.value.empty()) return look.bold = true, Push("b", look);
    if (tag.name == "i" && tag.value.empty()) return look.italic = true, Push("i", look);
    if (tag.name == "rainbow") return look.effect = TextEffect::Rainbow, Push("rainbow", look);
    if (tag.name == "color") {
      std::optional<Color> color = Color::FromHex(tag.value);
      if (!color) return false;
      look.hasColor = true;
      look.color = *color;
      return Push("color", look);
    }
    if (tag.name == "size") {
      float size = 0;
      auto [end, error] =
          std::from_chars(tag.value.data(), tag.value.data() + tag.value.size(), size);
      // The whole value has to be a number, so "40px" is refused. Written as !(size > 0), the test
      // also turns away NaN.
      if (error != std::errc() || end != tag.value.data() + tag.value.size() || !(size > 0) ||
          size > 2000)
        return false;
      look.size = size;
      return Push("size", look);
    }
    if (tag.name == "style") {
      const TextStyles::Style* style = TextStyles::Find(tag.value);
      // A style that opens itself is pushed at depths 0 to 3; at depth 4 the tag is refused and
      // shows as typed.
      if (!style || depth >= kDeepestStyle) return false;
      std::string opening = style->opening;
      // Pushed before the opening is read, so that the tags of the opening lie above it in the
      // stack.
      Push("style", look, style->closing);
      Read(opening, depth + 1);
      return true;
    }
    if (tag.name == "sprite") {
      TextLook picture = look;
      picture.sprite = FindSprite(tag.value);
      size_t before = _look;
      // A look for this one character. The index goes back afterwards and nothing is pushed, so
      // the tag needs no end.
      Use(picture);
      Put(kPictureCharacter);
      _look = before;
      return true;
    }
    return false;
  }

  static Shared<Sprite> FindSprite(std::string_view path) {
    Shared<Sprite> sprite;
    FieldType::Of<Shared<Sprite>>().SetAsset(&sprite, Resources::LoadAsset(std::string(path)));
    // With no sprite to show, the checkered texture stands in and the tag still counts as read.
    return sprite ? sprite : Sprite::Whole(Texture::Checkered());
  }

  MarkedText _text;
  std::vector<Open> _open;
  size_t _look = 0;
};

}  // namespace

MarkedText ReadMarkup(std::string_view content, float size, bool bold) {
  Reader reader(size, bold);
  reader.Read(content, 0);
  return reader.Take();
}
