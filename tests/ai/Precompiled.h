// Precompiled for all tests of this library: what most of them read anyway. Each still includes what it uses.
#include <gtest/gtest.h>

#include "Standard.h"
#include "aitest/AgentFixture.h"
