#pragma once

// How a pane of glass is. The numbers travel.
enum class GlassState : int
{
	Unknown = 0,
	Original = 1,
	Cracked = 2,
	Broken = 3
};
