#pragma once

#include "engine/maths/Vector.h"

#include <memory>
#include <string>

namespace NetPlayerStateUtilities
{
enum class ResetState;
}

class IB_PlayerMoveCommandInput;
class NetPlayerState;
class RunCheatWatcher;
enum class CorrectionRule : int;

// How a player's body moves on the server, where it is the truth. A command meets these rules in their order:
//
// 1. Who has been put somewhere else still tells of the old place for a while: that moves nothing.
// 2. Where only an edge keeps the body back, it is helped past that, to where it has room.
// 3. Who is 3 m off is put back; from 5 m on he is turned as well.
// 4. Who is off by less, but for too long, is put back.
// 5. Who sends more than 60 commands in 30 frames is put back.
// 6. Who names a frame that is more than a second ahead, or from before the server's first, is put back.
// 7. Nobody is lifted to where no jump leads.
//
// And the body, until the next command comes:
//
// 8. It goes on for as long as its client has lived through, and a quarter of a second.
// 9. It is pulled to where its client has it, and harder where something is in its way.
// 10. With all this help nobody gets on faster than 1.25 times his legs; what they could have done is saved up to 3 m.
// 11. A press of the jump key is one jump, however long the next command takes.
//
// The log names the rule by which somebody is put back.
class NetPlayerMovement
{
public:
	explicit NetPlayerMovement(NetPlayerState& inOwner);
	~NetPlayerMovement();

	void Begin(float inRunSpeed);
	void SetPlayFabID(const std::string& inId); // for the log
	void LogCheats() const;

	// Does what the command says, or tells how the client has to be put right.
	NetPlayerStateUtilities::ResetState Execute(const IB_PlayerMoveCommandInput& inInput, int inFrame);
	void HandleUpdate();
	void PutClientRight(NetPlayerStateUtilities::ResetState inKind);
	// Somebody has put the body somewhere else.
	void ResetYawPitch(float inYaw, float inPitch);
	// Without a client his last command is no reason to run on for ever.
	void Stop();

private:
	// The last command that was accepted.
	struct InputHolder
	{
		engine::Vector2 m_InputVector;
		engine::Vector3 m_ControllerDirection; // to where the client has him, as a speed
		float m_Yaw = 0.0f;
		float m_Pitch = 0.0f;
	};

	bool IsFromBeforePlacement(const engine::Vector3& inPosition) const;
	engine::Vector3 TryToSetPositionOfTheController(const engine::Vector3& inPosition);
	bool IsFarOff(const engine::Vector3& inOffset, int inFrame);
	void LogPutBack(CorrectionRule inRule, const engine::Vector3& inOffset);
	void FollowClock(float inTimeStamp);
	void Step(float inDelta, const engine::Vector2& inInput, const engine::Vector3& inPull);

	NetPlayerState& m_Owner;
	InputHolder m_InputHolder;
	double m_SecondsToMove = 0.0;   // that the client has lived through, and the body has not
	float m_ClientTimeStamp = 0.0f; // of the last command
	float m_JumpKeyEnd = 0.0f;      // until then, by the client's clock, it tells of a press that has made him jump
	float m_WayToMakeUp = 0.0f;     // metres that his legs could have carried the body farther
	std::unique_ptr<RunCheatWatcher> m_RunCheatWatcher;

	double m_LastResetEventTimeStamp = 0.0;
	engine::Vector3 m_LastResetEventPosition;
	// While the client has not heard of its new place, it tells of the old one.
	engine::Vector3 m_LastClientPosition;
	engine::Vector3 m_LeftPosition;
	double m_PlacementEnd = 0.0;
	double m_NextPutBackLine = 0.0; // in the log
};
