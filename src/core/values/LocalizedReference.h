#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/FixedText.h"
#include "engine/types/TypeInfo.h"

namespace core {

struct LocalizedReference;

// A LocalizedReference for places that are stored or sent in numbers.
struct LocalizedReferenceCompressedData {
  ENGINE_RECORD(LocalizedReferenceCompressedData)
  std::optional<std::string> Tr;
  int64_t Ter = 0;

  LocalizedReference GetUncompressed() const;

  friend bool operator==(const LocalizedReferenceCompressedData&, const LocalizedReferenceCompressedData&) = default;
};

// Names a text that each player reads in their own language: a string table and the entry's key in it.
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

// The same as plain bytes, for components of entities.
struct LocalizedTableEntry {
  engine::FixedText<128> TableReference;
  int64_t TableEntryReference = 0;

  // Empty without a reference, and, with an Error in the log, when the table's name doesn't fit.
  static LocalizedTableEntry New(const std::optional<LocalizedReference>& reference);

  bool IsEmpty() const { return TableReference.IsEmpty() || TableEntryReference == 0; }
  LocalizedReference GetLocalizedReference() const;

  friend bool operator==(const LocalizedTableEntry&, const LocalizedTableEntry&) = default;
};

}  // namespace core
