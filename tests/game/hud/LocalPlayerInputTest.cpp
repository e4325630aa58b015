#include "game/hud/touch/LocalPlayerInput.h"

#include "tests/support/Frames.h"

#include <gtest/gtest.h>

// Only clients with a window call it.
TEST(LocalPlayerInputTest, CreatesAllItsObjects)
{
	AddLocalPlayerInput();
	RunFrame();
}
