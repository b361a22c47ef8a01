/*
 * Reads named_ids.json as a list of NamedIdsScope rows with int32_t ids; the base class does the
 * parsing and the lookup.
 */
#pragma once

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/NamedIds.h"

namespace core {

using INamedIdsScopeRepository = IMultiObjectDataRepository<NamedIdsScope, int32_t>;

class NamedIdsScopeRepository final : public MultiObjectDataRepository<NamedIdsScope, int32_t> {
 public:
  std::string_view FilePath() const override { return "named_ids.json"; }
};

}  // namespace core
