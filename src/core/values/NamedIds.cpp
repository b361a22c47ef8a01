/*
 * Fills lists of named numbers from JSON text and registers the fields of both forms of such a
 * list, the asset and the row of design data.
 */
#include "core/values/NamedIds.h"

#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void NamedIds::Read(engine::AssetFile& file) {
  engine::MergeJson(file.Text(), *this, engine::JsonOptions::Plain());
}

void NamedIds::Describe(engine::TypeBuilder<NamedIds>& t) {
  t.Base<engine::Asset>();
  t.Field("Entries", &NamedIds::_entries);
}

void NamedIds::Entry::Describe(engine::TypeBuilder<Entry>& t) {
  t.Field("Id", &Entry::Id);
  t.Field("Name", &Entry::Name);
}

void NamedIdsScope::Describe(engine::TypeBuilder<NamedIdsScope>& t) {
  t.Field("Id", &NamedIdsScope::Id);
  // Inside this struct, NamedIds means the list of entries and hides the asset class of the same
  // name.
  t.Field("NamedIds", &NamedIdsScope::NamedIds);
}

void NamedIdsScope::NamedId::Describe(engine::TypeBuilder<NamedId>& t) {
  t.Field("Id", &NamedId::Id);
  t.Field("Name", &NamedId::Name);
}

}  // namespace core
