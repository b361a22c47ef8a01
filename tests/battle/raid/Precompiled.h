// Headers that most tests of this library use, precompiled. Each test file still includes its own headers.
#include <gtest/gtest.h>

#include "Standard.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/state/CharacterState.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/CollisionFilter.h"
#include "engine/scene/Component.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"
