#pragma once

#include "engine/core/SceneObject.h"

#include <deque>
#include <map>

struct BotHolder;

// Counts how often bots reverse their direction, which shows an AI that oscillates between goals.
class BotMovementStats
{
public:
	struct Tally
	{
		int TurnsBack = 0;
		double Seconds = 0.0; // lifetimes of all bots

		void Add(const Tally& inOther);
		double TurnsAMinute() const { return Seconds > 0.0 ? TurnsBack * 60.0 / Seconds : 0.0; }
	};

	// Call it each frame while a round is played.
	void Look();
	const Tally& Result() const { return m_Tally; }

private:
	using Places = std::deque<engine::Vector3>;

	static bool IsTurnedBack(const Places& inPlaces);

	std::map<const BotHolder*, Places> m_Places; // positions of the last three seconds
	double m_NextLook = 0.0;
	Tally m_Tally;
};
