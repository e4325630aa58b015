#pragma once

// What a human does to the thing that he holds the use action at. Both numbers travel.
enum class TargetKind : int
{
	None = 0,
	Jamm = 1,
	Loot = 2,
	Throw = 3,
	Drill = 4
};

// How far he has come with it.
enum class TargetState : int
{
	Stopped = 0,
	Started = 1,
	Finished = 2
};
