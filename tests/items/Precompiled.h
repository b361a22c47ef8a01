// Precompiled for all tests of this library. Each test file still includes the headers that it uses.
#include <gtest/gtest.h>

#include "Standard.h"
#include "engine/testing/LogCapture.h"
#include "items/dto/ItemDto.h"
#include "operations/OperationsFixture.h"
