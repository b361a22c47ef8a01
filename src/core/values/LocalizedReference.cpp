/*
 * Describes the references to translated texts, and converts them to and from the form with a
 * fixed-size table name. A complete reference whose name fits survives both conversions unchanged,
 * while an incomplete one comes back with neither table nor key.
 */
#include "core/values/LocalizedReference.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace core {

static const engine::Logger kLog = engine::Logger::Get("LocalizedTableEntry");

void LocalizedReferenceCompressedData::Describe(engine::TypeBuilder<LocalizedReferenceCompressedData>& t) {
  t.TypeId("LocalizedReferenceCompressedData");
  t.Field("Tr", &LocalizedReferenceCompressedData::Tr).Key(0);
  t.Field("Ter", &LocalizedReferenceCompressedData::Ter).Key(1);
}

void LocalizedReference::Describe(engine::TypeBuilder<LocalizedReference>& t) {
  t.Field("TableReference", &LocalizedReference::TableReference).Key(0);
  t.Field("TableEntryReference", &LocalizedReference::TableEntryReference).Key(1);
}

LocalizedTableEntry LocalizedTableEntry::New(const std::optional<LocalizedReference>& reference) {
  LocalizedTableEntry entry;
  if (!reference || reference->IsEmpty()) return entry;
  // Copies the key only once the name fits. After a failure the key stays 0, so IsEmpty() holds
  // whatever TryAssign leaves in the name.
  if (entry.TableReference.TryAssign(*reference->TableReference)) {
    entry.TableEntryReference = reference->TableEntryReference;
  } else {
    kLog.Error("The name of a string table is too long (TableReference={TableReference})", *reference->TableReference);
  }
  return entry;
}

LocalizedReference LocalizedTableEntry::GetLocalizedReference() const {
  if (IsEmpty()) return {};
  return {TableReference.ToString(), TableEntryReference};
}

}  // namespace core
