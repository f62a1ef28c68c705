/*
 * Translates texts that already contain values, such as "Level 3/4", without being told the
 * values. Refresh matches the shown text against the key's English format and keeps what stands at
 * the placeholders; Apply puts these values into the current language's format. Refresh therefore
 * needs a text in English, while Apply can run in any language. If nothing matches, the values are
 * unset and Apply leaves the text alone.
 */
#include "game/presentation/localize/localize_text_format.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Localize_Text_Format, "Game.Localize_Text_Format", Component);

namespace {

struct Placeholder {
  size_t start = 0, end = 0;
  size_t index = 0;
};

// The next {n} or {n:format}. Numbers that no argument list reaches are plain text.
std::optional<Placeholder> FindPlaceholder(std::string_view format, size_t from) {
  for (size_t start = format.find('{', from); start != format.npos;
       start = format.find('{', start + 1)) {
    size_t end = format.find('}', start), digit = start + 1, index = 0;
    if (end == format.npos) break;
    // Stopping at 100 keeps a long row of digits from overflowing: {99} is a placeholder, {100} is
    // plain text.
    while (digit < end && format[digit] >= '0' && format[digit] <= '9' && index < 100)
      index = index * 10 + static_cast<size_t>(format[digit++] - '0');
    if (digit > start + 1 && (digit == end || format[digit] == ':') && index < 100)
      return Placeholder{start, end + 1, index};
  }
  return std::nullopt;
}

}  // namespace

void Localize_Text_Format::Describe(Fields& fields) {
  Localize_Component::Describe(fields);
  fields("_key", _key);
}

void Localize_Text_Format::OnCreate() {
  Refresh();
  // Apply, not Refresh: by then the text may be in another language and would no longer fit the
  // English format.
  Locales::SelectedChanged().Add(this, &Localize_Text_Format::Apply);
}

void Localize_Text_Format::SetKey(std::string key) {
  _key = std::move(key);
  Refresh();
}

void Localize_Text_Format::Refresh() {
  ExtractArgsFromCurrentText();
  Apply();
}

void Localize_Text_Format::ExtractArgsFromCurrentText() {
  // Old values go first, so a failure below can't leave them to overwrite a newer text.
  _args.reset();
  Ref<::Text> text = Text();
  if (_key.empty() || !text) return;
  std::string source = Factory_Localize::GetSource(_key, "en");
  if (source.empty()) return;
  _args = TryMatchFormat(source, text->Content());
  if (!_args)
    Log::Warning("[Localize_Text_Format] Text \"" + text->Content() + "\" không khớp format \"" +
                     source + "\" của key \"" + _key +
                     "\" -> giữ nguyên, không dịch. (It doesn't fit its key's format and "
                     "stays untranslated.)",
                 this);
}

void Localize_Text_Format::Apply() {
  Ref<::Text> text = Text();
  if (_args && text) text->SetContent(Factory_Localize::Get(_key, {_args->begin(), _args->end()}));
}

// A value is never empty and ends where the next wording is first found. That leaves most of the
// text to later values, so no second attempt is needed.
std::optional<std::vector<std::string>> Localize_Text_Format::TryMatchFormat(
    std::string_view format, std::string_view text) {
  if (format.empty() || text.empty()) return std::nullopt;
  const std::string wording = NormalizeWhitespace(format), shown = NormalizeWhitespace(text);
  std::vector<std::string> values;

  std::optional<Placeholder> open = FindPlaceholder(wording, 0);
  std::string_view before =
      std::string_view(wording).substr(0, open ? open->start : wording.size());
  if (!shown.starts_with(before)) return std::nullopt;
  size_t place = before.size();
  while (open) {
    if (place >= shown.size()) return std::nullopt;
    std::optional<Placeholder> next = FindPlaceholder(wording, open->end);
    std::string_view after = std::string_view(wording).substr(
        open->end, (next ? next->start : wording.size()) - open->end);
    // Steps over one whole UTF-8 character, so the search can't end a value inside it.
    size_t earliestEnd = place;
    Utf8::Next(shown, earliestEnd);
    // The last value reaches to the closing wording at the end: "{0} s" finds nothing in "5 sec".
    // If the wording is longer than the text, the subtraction wraps, but the size check below
    // fails before end is used.
    size_t end = next ? shown.find(after, earliestEnd) : shown.size() - after.size();
    bool isFound = next ? end != shown.npos
                        : shown.size() >= earliestEnd + after.size() && shown.ends_with(after);
    if (!isFound) return std::nullopt;
    // Placeholders may come in any order, so the list grows to the highest number; "{2}" alone
    // gives two empty strings before its value.
    values.resize(std::max(values.size(), open->index + 1));
    values[open->index] = NormalizeWhitespace(std::string_view(shown).substr(place, end - place));
    place = end + after.size();
    open = next;
  }
  if (place != shown.size()) return std::nullopt;
  return values;
}

std::string Localize_Text_Format::NormalizeWhitespace(std::string_view text) {
  std::string normal;
  bool hasSpace = false;
  for (size_t place = 0; place < text.size();) {
    char32_t sign = Utf8::Next(text, place);
    if (Utf8::IsWhiteSpace(sign)) {
      // A space is only noted here and written before the next character, so none remains at the
      // start or end.
      hasSpace = !normal.empty();
      continue;
    }
    if (hasSpace) normal += ' ';
    hasSpace = false;
    Utf8::Append(normal, sign);
  }
  return normal;
}

}  // namespace Game
