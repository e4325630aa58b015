#pragma once

namespace engine
{

// Priority of background loading. Only High makes a difference: it lifts the limit of one asset per frame.
enum class LoadPriority
{
	Low = 0,
	BelowNormal = 1,
	Normal = 2,
	High = 4
};

} // namespace engine
