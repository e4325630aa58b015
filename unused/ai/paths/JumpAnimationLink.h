#pragma once

#include "game/ai/paths/AnimatorLink.h"
#include "game/defs/characters/EnemyDefs.h"

namespace engine
{
template <class Record>
class RecordDescription;
} // namespace engine

// Off-mesh link that is crossed in jumps, from point to point. From its far end, the points are used in reverse order.
class JumpAnimationLink : public AnimationLink
{
public:
	// One jump, forwards or backwards.
	struct JumpData
	{
		float m_Duration = 1.5f;
		float m_Gravity = -9.81f;
		// For a run along a wall: where the body meets the wall and where it leaves it.
		std::vector<engine::Ref<engine::SceneObject>> m_WallPoints;

		static void Describe(engine::RecordDescription<JumpData>& outRecord);
	};
	struct MidPoint
	{
		engine::Ref<engine::SceneObject> m_TargetTransform;
		JumpData m_DataForward;
		JumpData m_DataBack;
		float m_HardAngleTolerance = 0.0f; // degrees; beyond that, no crossing. 0: no limit
		float m_SoftAngleTolerance = 10.0f;
		float m_WallJumpDuration = 0.5f;

		static void Describe(engine::RecordDescription<MidPoint>& outRecord);
	};

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

	// Returns the position on the ballistic arc through both ends. inTime is a share of the duration.
	static engine::Vector3 GetPositionInTimeBasedOnGravity(const engine::Vector3& inStart, const engine::Vector3& inEnd,
	                                                       float inDuration, float inGravity, float inTime);

protected:
	InfoHandle CreateTraversingInfo() override;
	void HandleSetup(TraversingInfo& ioInfo) override;
	bool HandlePreparing(TraversingInfo& ioInfo) override;
	bool HandleStartBar(TraversingInfo& ioInfo) override;
	bool HandleBar(TraversingInfo& ioInfo) override;
	void Release(TraversingInfo& ioInfo) override;

	virtual EnemyDefs::JumpType GetJumpType(const TraversingInfo&) const { return EnemyDefs::JumpType::Standart; }
	virtual engine::Vector3 GetPositionInTime(const TraversingInfo& inInfo, const engine::Vector3& inStart,
	                                          const engine::Vector3& inEnd, const MidPoint& inPoint,
	                                          const JumpData& inData, float inTime) const;

	std::vector<MidPoint> m_MidPoints; // at least two; if empty, the link's ends

private:
	struct JumpAnimationInfo;

	int NextOf(const JumpAnimationInfo& inInfo) const;
	const JumpData& DataOf(const JumpAnimationInfo& inInfo) const;
	engine::Vector3 GetJumpDirection(const JumpAnimationInfo& inInfo) const;
	bool HandleMovement(JumpAnimationInfo& ioInfo) const;
	bool HandleLanding(JumpAnimationInfo& ioInfo, bool inIsLast) const;
	void Restart(JumpAnimationInfo& ioInfo, int inNext) const;
	static void SlowDown(TraversingInfoClient& ioClient);
};

// Jumps onto a wall, runs along it and jumps off.
class WallJumpAnimationLink final : public JumpAnimationLink
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	EnemyDefs::JumpType GetJumpType(const TraversingInfo& inInfo) const override;
	engine::Vector3 GetPositionInTime(const TraversingInfo& inInfo, const engine::Vector3& inStart,
	                                  const engine::Vector3& inEnd, const MidPoint& inPoint, const JumpData& inData,
	                                  float inTime) const override;

private:
	void RotateWallPoints();

	EnemyDefs::JumpType m_JumpType = EnemyDefs::JumpType::WallJumpRight;
};
