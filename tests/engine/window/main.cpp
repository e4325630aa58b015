/*
 * Runs all tests of this program while a HermeticEnvironment object exists.
 */
#include "tests/support/HermeticEnvironment.h"

#include <gtest/gtest.h>

int main(int inCount, char** inArguments)
{
	testing::InitGoogleTest(&inCount, inArguments);
	const HermeticEnvironment environment;
	return RUN_ALL_TESTS();
}
