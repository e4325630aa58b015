#pragma once

#include "engine/core/SceneObject.h"

#include <map>

struct BotHolder;

// Finds bots that only stand about: on one spot for ten seconds, with no drill, no cover and no enemy to explain it.
class IdleBots
{
public:
	// Once a second, while a round is played.
	void Look();
	// How often that has been seen.
	int Count() const { return m_Count; }

private:
	struct Stand
	{
		engine::Vector3 Place;
		double Since = 0.0;
		bool IsCounted = false;
	};

	static bool HasReasonToStand(const BotHolder& inBot);

	std::map<int, Stand> m_Stands; // by the body
	int m_Count = 0;
};
