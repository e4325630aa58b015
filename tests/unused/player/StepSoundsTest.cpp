/*
 * Runs the shared check of one step per metre on StepSoundsControllerBasedOnSpeed.
 */
#include "tests/game/player/StepSoundsTest.h"

TEST(StepSoundsTest, StepOfAnotherCharacterIsHeardPerMetre)
{
	ExpectAStepPerMetre("StepSoundsControllerBasedOnSpeed");
}
