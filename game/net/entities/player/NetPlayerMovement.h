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

// Server reconciliation: moves a player's authoritative body by the client's commands, and corrects the client if the
// positions differ (position correction, seen as rubber-banding). Each command has to pass these rules, in this order:
//
// 1. After the body was placed somewhere else, commands that still report the old position are ignored for a while.
// 2. If only an edge holds the body back, it is moved past that, provided that there is room.
// 3. A client that is more than 3 m off is put back; beyond 5 m, it is turned as well.
// 4. A client that is off by less, but for too long, is put back.
// 5. A client that sends more than 60 commands in 30 frames is put back.
// 6. A client that names a frame more than a second ahead, or more than a second before the server's first, is put
// back.
// 7. The body is never lifted to where no jump leads.
//
// Until the next command comes, the body follows these:
//
// 8. It moves on for as long as the client's clock has advanced, and a quarter of a second.
// 9. It is pulled towards the client's position, and harder if an obstacle blocks it.
// 10. With all this help it moves at most 1.25 times as fast as the player can; unused distance is saved, up to 3 m.
// 11. One press of the jump key is one jump, however late the next command is.
//
// When a player is put back, the log names the number of the rule.
class NetPlayerMovement
{
public:
	explicit NetPlayerMovement(NetPlayerState& inOwner);
	~NetPlayerMovement();

	void Begin(float inRunSpeed);
	void SetPlayFabID(const std::string& inId); // for the log
	void LogCheats() const;

	// Executes the command, or returns the correction that the client needs.
	NetPlayerStateUtilities::ResetState Execute(const IB_PlayerMoveCommandInput& inInput, int inFrame);
	void HandleUpdate();
	void CorrectClient(NetPlayerStateUtilities::ResetState inKind);
	// Call it after placing the body somewhere else.
	void ResetYawPitch(float inYaw, float inPitch);
	// Stops the body when its client is gone. Otherwise it would repeat the last command for ever.
	void Stop();

private:
	// The last command that was accepted.
	struct InputHolder
	{
		engine::Vector2 m_InputVector;
		engine::Vector3 m_ControllerDirection; // towards the client's position, as a velocity
		float m_Yaw = 0.0f;
		float m_Pitch = 0.0f;
	};

	bool IsFromBeforePlacement(const engine::Vector3& inPosition) const;
	engine::Vector3 TryToSetPositionOfTheController(const engine::Vector3& inPosition);
	bool IsFarOff(const engine::Vector3& inOffset, int inFrame);
	void LogCorrection(CorrectionRule inRule, const engine::Vector3& inOffset);
	void FollowClock(float inTimeStamp);
	void Step(float inDelta, const engine::Vector2& inInput, const engine::Vector3& inPull);

	NetPlayerState& m_Owner;
	InputHolder m_InputHolder;
	double m_SecondsToMove = 0.0;   // elapsed for the client, not yet simulated
	float m_ClientTimeStamp = 0.0f; // of the last command
	float m_JumpKeyEnd = 0.0f;      // client time when the key may jump again
	float m_CatchUpDistance = 0.0f; // metres that the body may still catch up
	std::unique_ptr<RunCheatWatcher> m_RunCheatWatcher;

	double m_LastResetEventTimeStamp = 0.0;
	engine::Vector3 m_LastResetEventPosition;
	// Until the client has received its new position, it reports the old one.
	engine::Vector3 m_LastClientPosition;
	engine::Vector3 m_LeftPosition;
	double m_PlacementEnd = 0.0;
	double m_NextCorrectionLog = 0.0; // when the log may have another one
};
