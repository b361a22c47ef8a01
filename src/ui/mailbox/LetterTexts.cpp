/*
 * Puts the sender or message of a letter on a label by trying the known kinds of text in turn.
 * ShowText handles the kinds that both share, and ShowSender adds references to NPCs, whose names
 * it looks up in the repository.
 */
#include "ui/mailbox/LetterTexts.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/ui/Label.h"

namespace ui::LetterTexts {

static void ShowReference(const core::LocalizedReference& reference, engine::LocalizedText& localized) {
  // The string is set before the component is enabled, so it doesn't come on with the string of a
  // former letter.
  localized.SetString(core::LocalizationUtils::CreateLocalizedString(reference));
  localized.SetEnabled(true);
}

// Shows a plain text or one of the string tables. Returns false for other kinds of text.
static bool ShowText(const items::IRewardText* text, engine::LocalizedText& localized, engine::Label& label) {
  if (const auto* plain = engine::As<items::StringRewardText>(text)) {
    localized.SetEnabled(false);
    // Escaped, so that characters in the text aren't read as markup by the label.
    label.SetText(engine::EscapeMarkup(plain->Text));
    return true;
  }
  const auto* reference = engine::As<items::LocalizedReferenceRewardText>(text);
  if (reference) ShowReference(reference->Text, localized);
  return reference != nullptr;
}

// Names the type for the error logs, also when there is no text at all.
static std::string_view TypeOf(const items::IRewardText* text) {
  return text ? text->GetType().Name() : "null";
}

void ShowSender(const items::IRewardText* sender, const meta::INpcBioDataRepository& people,
                engine::LocalizedText& localized, engine::Label& label, const engine::Logger& logger) {
  if (ShowText(sender, localized, label)) return;
  // Not a shared kind, so only a reference to an NPC is left to try.
  const auto* reference = engine::As<items::NpcReferenceRewardText>(sender);
  if (!reference) return logger.Error("Unsupported reward text type: {RewardTextType}", TypeOf(sender));
  const meta::NpcBioData* person = people.TryGetData(reference->NpcBioId);
  if (!person)
    return logger.Error("Can't get npc bio data for mailbox letter (NpcBioId={NpcBioId})", reference->NpcBioId);
  ShowReference(person->LocalizedName, localized);
}

void ShowMessage(const items::IRewardText* message, engine::LocalizedText& localized, engine::Label& label,
                 const engine::Logger& logger) {
  // An NPC reference counts as unsupported here, unlike in ShowSender.
  if (!ShowText(message, localized, label))
    logger.Error("Unsupported message text type: {RewardTextType}", TypeOf(message));
}

}  // namespace ui::LetterTexts
