/*
 * Runs the registered benchmarks after setting up execution order and collision matrix, which
 * comes first; unrecognized arguments end it with 1.
 */
#include "game/ExecutionOrder.h"
#include "game/core/scene/Physics.h"

#include <benchmark/benchmark.h>

int main(int inCount, char** inArguments)
{
	SetUpExecutionOrder();
	Physics::SetUpCollisionMatrix();
	benchmark::Initialize(&inCount, inArguments);
	if (benchmark::ReportUnrecognizedArguments(inCount, inArguments))
	{
		return 1;
	}
	benchmark::RunSpecifiedBenchmarks();
	benchmark::Shutdown();
}
