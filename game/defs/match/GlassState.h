#pragma once

// Damage state of a pane of glass. The numbers are sent over the network.
enum class GlassState : int
{
	Unknown = 0,
	Original = 1,
	Cracked = 2,
	Broken = 3
};
