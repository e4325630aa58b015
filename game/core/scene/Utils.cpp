/*
 * Independent helpers for weighted choice, time stamps in the log and an identifier that is kept
 * in the preferences.
 */
#include "game/core/scene/Utils.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"

#include <cstdio>
#include <numeric>
#include <random>

namespace Utils
{

// Walks along the weights until the random number is used up. For weights 1, 0 and 3 and a draw of
// 2.5, the first leaves 1.5, the second is skipped, and the third covers the rest: index 2.
int RandomIndex(const std::vector<float>& inWeights)
{
	int last = -1;
	float rest = engine::Random::Range(0.0f, std::accumulate(inWeights.begin(), inWeights.end(), 0.0f));
	for (std::size_t i = 0; i < inWeights.size(); ++i)
	{
		// Without this, a draw of exactly 0 could choose an entry of weight 0.
		if (inWeights[i] <= 0.0f)
		{
			continue;
		}
		last = static_cast<int>(i);
		if (rest <= inWeights[i])
		{
			return last;
		}
		rest -= inWeights[i];
	}
	// Rounding may leave a small remainder.
	return last;
}

// Each part is cut off, not rounded: 75.25 gives 1 minute, 15 seconds and 250 milliseconds.
std::string FormatTime(float inSeconds)
{
	const int minutes = static_cast<int>(inSeconds / 60.0f);
	const float rest = inSeconds - static_cast<float>(minutes) * 60.0f;
	const int seconds = static_cast<int>(rest);
	const int milliseconds = static_cast<int>((rest - static_cast<float>(seconds)) * 1000.0f);
	char text[48];
	std::snprintf(text, sizeof(text), "%02d:%02d.%03d", minutes, seconds, milliseconds);
	return text;
}

void Log(std::string_view inText)
{
	engine::Log::Information(FormatTime(static_cast<float>(engine::Time::Now())) + "  " + std::string(inText));
}

std::string GetDeviceUniqueIdentifier()
{
	constexpr const char* KEY = "DeviceId";
	if (!engine::Preferences::Has(KEY))
	{
		// Not engine::Random, which may have the same seed everywhere.
		std::random_device random;
		// 16 hexadecimal digits and the terminating zero.
		char id[17];
		std::snprintf(id, sizeof(id), "%08x%08x", random(), random());
		engine::Preferences::SetText(KEY, id);
	}
	return engine::Preferences::Text(KEY);
}

} // namespace Utils
