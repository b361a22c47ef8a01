#pragma once

#include "items/data/LetterDescription.h"
#include "meta/npcs/NpcBioData.h"

namespace engine {
class Label;
class LocalizedText;
class Logger;
}  // namespace engine

namespace ui {

// Shows the texts of letters on a label: a plain text directly, a localized one by the label's LocalizedText, which is
// disabled for plain texts. If a text can't be shown, logs an error and leaves the label unchanged.
namespace LetterTexts {

void ShowSender(const items::IRewardText* sender, const meta::INpcBioDataRepository& people,
                engine::LocalizedText& localized, engine::Label& label, const engine::Logger& logger);
void ShowMessage(const items::IRewardText* message, engine::LocalizedText& localized, engine::Label& label,
                 const engine::Logger& logger);

}  // namespace LetterTexts
}  // namespace ui
