#pragma once

#include "engine/core/SceneObject.h"

#include <map>

class HumanMemory;
struct BotHolder;

// Finds bots that waste their round: they only stand about, with nothing to explain it, or care for the wrong safe.
class IdleBotDetector
{
public:
	struct Tally
	{
		int Idle = 0;         // on one spot for ten seconds, with no drill, no cover and no enemy
		int AtWrongSafes = 0; // that have no use for them, while another one needs somebody
		int ToLostSafes = 0;  // on their way to one that nobody can open any more

		void Add(const Tally& inOther);
	};

	// Each frame, while a round is played.
	void Look();
	const Tally& Result() const { return m_Tally; }

private:
	struct Waste
	{
		double Since = 0.0;
		bool IsCounted = false;
	};
	struct Body
	{
		double SeenAt = 0.0;
		engine::Vector3 Place;
		Waste Idle;
		Waste AtWrongSafe;
		Waste ToLostSafe;
	};

	void LookAt(const BotHolder& inBot, const HumanMemory& inMemory, Body& ioBody);

	std::map<int, Body> m_Bodies;
	double m_NextLook = 0.0;
	Tally m_Tally;
};
