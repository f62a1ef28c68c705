/*
 * Translates the texts of a popup and remembers each one by its id, with its key, arguments and
 * first material, so that it can be shown again in another language. ApplyText is the one way into
 * that table; ApplyByCurrentText reaches it by comparing the words on display. ApplyCommon first
 * refreshes the remembered texts below a root and then looks for new ones.
 */
#include "game/character/result/result_revive_localize.h"

#include "engine/core/run_static.h"
#include "engine/scene/scene_object.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_font.h"
#include "game/presentation/localize/localize_key.h"

namespace Game {

namespace {

struct TextEntry {
  Ref<::Text> text;
  // What the text had when it was first seen. Each change of font starts from this one.
  Shared<Material> authoredMaterial;
  std::string key;
  std::vector<TextArgument> arguments;
};
RunStatic<std::map<uint32_t, TextEntry>> s_textEntries;  // by text

// The whole content must match exactly, so each spelling, with its capitals and exclamation mark,
// needs a row of its own.
constexpr std::pair<const char*, const char*> kCommonTexts[] = {
    {"REVIVE", LocalizeKey::ButtonRevive},
    {"SKIP", LocalizeKey::ButtonSkip},
    {"No, Thanks!", LocalizeKey::NoThanks},
    {"No, Thanks", LocalizeKey::NoThanks},
    {"Go Back!", LocalizeKey::ResultGoBack},
    {"GO BACK!", LocalizeKey::ResultGoBack},
    {"YOU WERE KILLED!", LocalizeKey::ResultYouWereKilled},
};

void Show(const TextEntry& entry) {
  entry.text->SetContent(entry.arguments.empty()
                             ? Factory_Localize::Get(entry.key)
                             : Factory_Localize::Get(entry.key, entry.arguments));
  Localize_Font::ApplyCurrentLocaleFont(entry.text, entry.authoredMaterial, true);
}

}  // namespace

void Result_Revive_Localize::ApplyText(const Ref<::Text>& text, const std::string& key,
                                       std::vector<TextArgument> arguments) {
  if (!text) return;
  // Texts go away with their popups. Dropping their entries here keeps the table from growing with
  // each popup opened.
  std::erase_if(*s_textEntries, [](const auto& known) { return !known.second.text; });
  auto [known, isNew] = s_textEntries->try_emplace(text.Id());
  TextEntry& entry = known->second;
  // Only a new entry reads the material, since a later call could find one that belongs to a
  // language's font.
  if (isNew) entry = {.text = text, .authoredMaterial = text->GetTextMaterial()};
  entry.key = key;
  entry.arguments = std::move(arguments);
  Show(entry);
}

void Result_Revive_Localize::ApplyByCurrentText(const SceneObject& root,
                                                std::string_view currentText,
                                                const std::string& key) {
  for (const Ref<::Text>& text : root.GetAllInChildren<::Text>(true))
    if (text->Content() == currentText) ApplyText(text, key);
}

void Result_Revive_Localize::RefreshKnown(const SceneObject& root) {
  for (const Ref<::Text>& text : root.GetAllInChildren<::Text>(true)) {
    auto known = s_textEntries->find(text.Id());
    if (known != s_textEntries->end()) Show(known->second);
  }
}

void Result_Revive_Localize::ApplyCommon(const SceneObject& root) {
  // A button that read "SKIP" shows other words after its first translation, so the loop below
  // would miss it at the next change of language. Its entry still knows the key.
  RefreshKnown(root);
  for (const auto& [text, key] : kCommonTexts) ApplyByCurrentText(root, text, key);
}

}  // namespace Game
