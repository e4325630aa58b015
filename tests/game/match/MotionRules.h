#pragma once

#include "engine/maths/Vector.h"

#include <map>
#include <string>
#include <vector>

class HumanStatus;

// Compares each frame of a match with the last one, as a client's player sees it: the field of view, the player's hands
// and the other characters must not jump, and feet must not slide over the ground. MotionRules.cpp has the limits.
class MotionRules
{
public:
	struct Limit
	{
		const char* Fault;
		double Max;
	};

	// Call it once per frame.
	void Check();
	// Call it at the end of the match.
	void ExpectNoFaults() const;

private:
	// What a frame shows of an animated body.
	struct Pose
	{
		int Frame = 0;
		std::vector<engine::Vector3> Bones; // relative to the body, or to the camera
		engine::Vector3 Hips;
		engine::Vector3 LeftFoot;
		engine::Vector3 RightFoot;
		int FramesWithoutStep = 0; // in which both feet moved along with the running body
	};

	void CheckOwnView();
	void CheckCharacter(const HumanStatus& inStatus);
	// Returns the change since the last frame; 0 if the body wasn't seen then.
	float Compare(const Pose& inPose, const Pose& inLast, bool inIsInView) const;
	void Expect(const std::string& inWho, const Limit& inLimit, double inChange);

	std::map<int, Pose> m_Poses; // the last ones, by the ID of their animator
	float m_FieldOfView = 0.0f;  // 0 if the player was dead
	int m_Frame = 0;
	int m_FirstFrame = 0;                        // to check
	int m_RunningFrames = 0;                     // of all characters
	int m_SlidingFrames = 0;                     // too long after the last step
	std::map<std::string, std::string> m_Faults; // with their size and moment
};
