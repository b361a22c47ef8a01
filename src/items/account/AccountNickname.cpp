/*
 * Converts nicknames between the form used in code and the smaller form that is stored, and
 * describes the fields of both. An empty translated name is stored as no value and comes back as
 * an empty reference, so the round trip keeps it empty.
 */
#include "items/account/AccountNickname.h"

#include "engine/types/TypeBuilder.h"

namespace items {

static std::optional<core::LocalizedReferenceCompressedData> Compressed(const core::LocalizedReference& name) {
  return name.IsEmpty() ? std::nullopt : std::optional(name.GetCompressed());
}

static core::LocalizedReference Uncompressed(const std::optional<core::LocalizedReferenceCompressedData>& name) {
  return name ? name->GetUncompressed() : core::LocalizedReference();
}

AccountNicknameCompressedData AccountNickname::GetCompressed() const {
  // Filled by position, so the order has to match the fields of the struct; FullName passes
  // through unchanged, set or not.
  return {FullName, Compressed(FirstName), Compressed(LastName)};
}

AccountNickname AccountNicknameCompressedData::GetUncompressed() const {
  return {Fun, Uncompressed(Fin), Uncompressed(Lan)};
}

void AccountNicknameCompressedData::Describe(engine::TypeBuilder<AccountNicknameCompressedData>& t) {
  t.TypeId("AccountNicknameCompressedData");
  // The keys 0 to 2 are given by hand and identify the fields, so stored data depends on them
  // staying the same.
  t.Field("Fun", &AccountNicknameCompressedData::Fun).Key(0);
  t.Field("Fin", &AccountNicknameCompressedData::Fin).Key(1);
  t.Field("Lan", &AccountNicknameCompressedData::Lan).Key(2);
}

void AccountNickname::Describe(engine::TypeBuilder<AccountNickname>& t) {
  t.Field("FullName", &AccountNickname::FullName);
  t.Field("FirstName", &AccountNickname::FirstName);
  t.Field("LastName", &AccountNickname::LastName);
}

}  // namespace items
