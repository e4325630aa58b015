#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

#include <string>
#include <vector>

namespace engine
{
class SceneObject;
}

// What a third-person weapon aims at: a fixed point, or one that follows an object. On the server the aim of bots lags
// behind a target that moves unpredictably, as a player's would.
class Position
{
public:
	Position() = default;
	Position(const engine::Vector3& inPoint) : m_StoredPosition(inPoint) {}
	// Follows it.
	Position(engine::SceneObject& inTransform, const engine::Vector3& inOffset = {});

	// How hard bots find it to follow, from the backend.
	static inline float PredictabilityPenalization = 0.4f;
	static inline bool LatencyPermittedForBots = true;

	bool UseAimLatency = false;

	// Where the target really is.
	engine::Vector3 Point() const;
	void SetPoint(const engine::Vector3& inPoint);
	engine::SceneObject* GetTransform() const { return m_Transform.Get(); }
	void SetTransform(engine::SceneObject* inTransform);
	// A fixed point from now on.
	void Set(const engine::Vector3& inPoint);
	void Set(const Position& inOther) { Set(inOther.Point()); }
	// With aim latency it only takes note of where the object is now: call it again every frame. Without an object it
	// stays where the last one was.
	void Set(engine::SceneObject* inTransform, bool inUsesLatency);

	// Where to aim.
	engine::Vector3 AimPoint() const;

	bool operator==(const Position& inOther) const;
	std::string ToString() const;

private:
	bool HasLatency() const { return UseAimLatency && LatencyPermittedForBots; }
	void Remember(const engine::Vector3& inPoint);
	engine::Vector3 Center() const;
	engine::Vector3 DelayedAimPoint() const;
	float DirectionPredictability() const;
	float VelocityPredictability() const;

	engine::Vector3 m_StoredPosition; // the point, or how far from the object it is
	engine::Ref<engine::SceneObject> m_Transform;
	std::vector<engine::Vector3> m_LastPositions;  // the oldest first
	std::vector<engine::Vector3> m_LastVelocities; // from one of them to the next
};
