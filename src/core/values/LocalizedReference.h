#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/FixedText.h"
#include "engine/types/TypeInfo.h"

namespace core {

struct LocalizedReference;

// A short form of LocalizedReference for storing and sending.
struct LocalizedReferenceCompressedData {
  ENGINE_RECORD(LocalizedReferenceCompressedData)
  std::optional<std::string> Tr;
  int64_t Ter = 0;

  LocalizedReference GetUncompressed() const;

  friend bool operator==(const LocalizedReferenceCompressedData&, const LocalizedReferenceCompressedData&) = default;
};

// Refers to a translated text: a string table and the key of an entry.
struct LocalizedReference {
  ENGINE_RECORD(LocalizedReference)
  std::optional<std::string> TableReference;
  int64_t TableEntryReference = 0;

  bool IsEmpty() const { return !TableReference || TableReference->empty() || TableEntryReference == 0; }
  LocalizedReferenceCompressedData GetCompressed() const { return {TableReference, TableEntryReference}; }

  friend bool operator==(const LocalizedReference&, const LocalizedReference&) = default;
};

inline LocalizedReference LocalizedReferenceCompressedData::GetUncompressed() const {
  return {Tr, Ter};
}

// A LocalizedReference as plain bytes, for components of entities.
struct LocalizedTableEntry {
  engine::FixedText<128> TableReference;
  int64_t TableEntryReference = 0;

  // Empty without a reference; also empty, with an error in the log, when the table's name is too long.
  static LocalizedTableEntry New(const std::optional<LocalizedReference>& reference);

  bool IsEmpty() const { return TableReference.IsEmpty() || TableEntryReference == 0; }
  LocalizedReference GetLocalizedReference() const;

  friend bool operator==(const LocalizedTableEntry&, const LocalizedTableEntry&) = default;
};

}  // namespace core
