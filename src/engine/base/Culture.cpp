/*
 * Holds the number and date formats of the supported languages in constant tables, and an atomic
 * pointer to the one in use. Find picks a table entry for a language code, SetCurrent publishes
 * its address, and Current reads it. Until SetCurrent is called, Current is the invariant culture.
 */
#include "engine/base/Culture.h"

#include <atomic>

namespace engine {

namespace {

constexpr Culture kInvariant = {"", ".", ",", "MM/dd/yyyy", "HH:mm", "HH:mm:ss"};

// The first culture of a language stands for its other regions. Some languages group digits by spaces that allow no
// line break.
constexpr Culture kCultures[] = {
    {"en-US", ".", ",", "M/d/yyyy", "h:mm tt", "h:mm:ss tt"},    {"en-GB", ".", ",", "dd/MM/yyyy", "HH:mm", "HH:mm:ss"},
    {"de-DE", ",", ".", "dd.MM.yyyy", "HH:mm", "HH:mm:ss"},      {"es-ES", ",", ".", "d/M/yyyy", "H:mm", "H:mm:ss"},
    {"fr-FR", ",", "\u202F", "dd/MM/yyyy", "HH:mm", "HH:mm:ss"}, {"it-IT", ",", ".", "dd/MM/yyyy", "HH:mm", "HH:mm:ss"},
    {"ja-JP", ".", ",", "yyyy/MM/dd", "H:mm", "H:mm:ss"},        {"ko-KR", ".", ",", "yyyy-MM-dd", "HH:mm", "HH:mm:ss"},
    {"pl-PL", ",", "\u00A0", "dd.MM.yyyy", "HH:mm", "HH:mm:ss"}, {"pt-BR", ",", ".", "dd/MM/yyyy", "HH:mm", "HH:mm:ss"},
    {"ru-RU", ",", "\u00A0", "dd.MM.yyyy", "HH:mm", "HH:mm:ss"}, {"tr-TR", ",", ".", "d.MM.yyyy", "HH:mm", "HH:mm:ss"},
    {"uk-UA", ",", "\u00A0", "dd.MM.yyyy", "HH:mm", "HH:mm:ss"}, {"zh-CN", ".", ",", "yyyy/M/d", "H:mm", "H:mm:ss"},
};

std::atomic<const Culture*> current = &kInvariant;

}  // namespace

const Culture& Culture::Invariant() {
  return kInvariant;
}
const Culture& Culture::Current() {
  return *current;
}
void Culture::SetCurrent(const Culture& culture) {
  // Keeps the address and not a copy, so a temporary or a local culture would leave a dangling
  // pointer.
  current = &culture;
}

const Culture& Culture::Find(std::string_view code) {
  const std::string_view language = code.substr(0, code.find('-'));
  const Culture* sameLanguage = &kInvariant;
  for (const Culture& culture : kCultures) {
    if (culture.code == code) return culture;
    // Remembers the first match of the language but goes on, since the exact code may follow:
    // "en-GB" meets "en-US" first. "en-AU" ends with "en-US".
    if (sameLanguage == &kInvariant && culture.code.substr(0, culture.code.find('-')) == language)
      sameLanguage = &culture;
  }
  return *sameLanguage;
}

}  // namespace engine
