#pragma once

#include "engine/core/SceneObject.h"

#include <map>

class HumanMemory;
struct BotHolder;

// Finds bots that waste their time: they stand idle without a reason, or care for the wrong safe.
class IdleBotDetector
{
public:
	struct Tally
	{
		int Idle = 0;         // for 10 s without drill, cover or enemy
		int AtWrongSafes = 0; // not needed there, but at another safe
		int ToLostSafes = 0;  // on their way to a safe already lost

		void Add(const Tally& inOther);
	};

	// Call it each frame while a round is played.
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
