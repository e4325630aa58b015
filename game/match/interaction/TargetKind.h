#pragma once

// Kind of interaction with an object. The values of both enumerations are network protocol.
enum class TargetKind : int
{
	None = 0,
	Jamm = 1,
	Loot = 2,
	Throw = 3,
	Drill = 4
};

// Progress of the interaction.
enum class TargetState : int
{
	Stopped = 0,
	Started = 1,
	Finished = 2
};
