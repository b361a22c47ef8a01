// Precompiled for all tests of this library: what most of them read anyway. Each still includes what it uses.
#include <gtest/gtest.h>

#include "Standard.h"
#include "engine/ui/Label.h"
#include "items/ItemsUiFixture.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/data/SelectionController.h"
