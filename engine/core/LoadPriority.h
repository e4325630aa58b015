#pragma once

namespace engine
{

// How much of the frames loads in the background may take.
enum class LoadPriority
{
	Low = 0,
	BelowNormal = 1,
	Normal = 2,
	High = 4
};

} // namespace engine
