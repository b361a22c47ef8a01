/*
 * Supplies the shared value for no text, tells whether a letter has any text, and describes the
 * letter's types to the engine. The four text classes give a type id and lead back to IRewardText,
 * directly or through a base, so that From and Message can point to any of them.
 */
#include "items/data/LetterDescription.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// Built once, on the first call, which C++ makes thread-safe; letters with default texts share
// this one const object.
const RewardTextPtr& IRewardText::Empty() {
  static const RewardTextPtr empty = std::make_shared<EmptyRewardText>();
  return empty;
}

bool LetterDescription::IsEmpty() const {
  // Texts of a kind that this version doesn't know are read as null.
  const auto isEmpty = [](const RewardTextPtr& text) { return !text || text->GetType().IsA<EmptyRewardText>(); };
  // Lifetimes and IgnoresPartialWipe don't count: a letter with only ExpiresAfterSending set is
  // still empty.
  return isEmpty(From) && isEmpty(Message);
}

void StringRewardText::Describe(engine::TypeBuilder<StringRewardText>& t) {
  t.TypeId("StringRewardText").Implements<IRewardText>();
  t.Field("Text", &StringRewardText::Text).Key(0);
}

void EmptyRewardText::Describe(engine::TypeBuilder<EmptyRewardText>& t) {
  // IRewardText isn't named here because it is reached through StringRewardText.
  t.TypeId("EmptyRewardText").Base<StringRewardText>().Layout(1);
}

void LocalizedReferenceRewardText::Describe(engine::TypeBuilder<LocalizedReferenceRewardText>& t) {
  t.TypeId("LocalizedReferenceRewardText").Implements<IRewardText>();
  t.Field("Text", &LocalizedReferenceRewardText::Text).Key(0);
}

void NpcReferenceRewardText::Describe(engine::TypeBuilder<NpcReferenceRewardText>& t) {
  t.TypeId("NpcReferenceRewardText").Implements<IRewardText>();
  t.Field("NpcBioId", &NpcReferenceRewardText::NpcBioId).Key(0);
}

void LetterDescription::Describe(engine::TypeBuilder<LetterDescription>& t) {
  t.Field("From", &LetterDescription::From).Key(0);
  t.Field("Message", &LetterDescription::Message).Key(1);
  t.Field("ExpiresAfterSending", &LetterDescription::ExpiresAfterSending).Key(2);
  t.Field("RewardsExpiresAfterSending", &LetterDescription::RewardsExpiresAfterSending).Key(3);
  t.Field("IgnoresPartialWipe", &LetterDescription::IgnoresPartialWipe).Key(4);
}

}  // namespace items
