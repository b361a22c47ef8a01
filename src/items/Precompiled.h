// Precompiled for all sources of this library: what most of them read anyway. Each still includes what it uses.
#include "Standard.h"
#include "core/values/LocalizedReference.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsFilter.h"
#include "items/model/Item.h"
