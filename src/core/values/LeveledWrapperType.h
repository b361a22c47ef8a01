/*
 * Keeps the template's Describe apart from LeveledWrapper.h, so that only sources describing such
 * fields need the type builder.
 */
#pragma once

#include "core/values/LeveledWrapper.h"
#include "engine/types/TypeBuilder.h"

namespace core {

template <class T>
void LeveledWrapper<T>::Describe(engine::TypeBuilder<LeveledWrapper>& t) {
  t.Field("MinLevel", &LeveledWrapper::MinLevel);
  t.Field("MaxLevel", &LeveledWrapper::MaxLevel);
  t.Field("Data", &LeveledWrapper::Data);
}

}  // namespace core
