// Precompiled for all sources of this library: what most of them read anyway. Each still includes what it uses.
#include "Standard.h"
#include "ai/agents/AIAgent.h"
#include "core/scripting/BlackboardData.h"
#include "engine/types/TypeBuilder.h"
