#pragma once

#include "items/data/LetterDescription.h"
#include "meta/npcs/NpcBioData.h"

namespace engine {
class Label;
class LocalizedText;
class Logger;
}  // namespace engine

namespace ui {

// The texts of letters on a label: either as they stand, or written by the LocalizedText of that label, which is
// switched off for the others. What can't be shown leaves the label as it is, with an error in the log.
namespace LetterTexts {

void ShowSender(const items::IRewardText* sender, const meta::INpcBioDataRepository& people,
                engine::LocalizedText& localized, engine::Label& label, const engine::Logger& logger);
void ShowMessage(const items::IRewardText* message, engine::LocalizedText& localized, engine::Label& label,
                 const engine::Logger& logger);

}  // namespace LetterTexts
}  // namespace ui
