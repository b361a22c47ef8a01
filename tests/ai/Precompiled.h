// Headers that most tests of this library use, precompiled. Each test file still includes its own headers.
#include <gtest/gtest.h>

#include "Standard.h"
#include "aitest/AgentFixture.h"
