#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

#include <string>
#include <vector>

namespace engine
{
class SceneObject;
}

// Aim target of a third-person weapon: a fixed point, or one that follows an object. On the server, the aim of bots
// lags behind targets that move unpredictably, as a player's would.
class Position
{
public:
	Position() = default;
	Position(const engine::Vector3& inPoint) : m_StoredPosition(inPoint) {}
	// Follows the object.
	Position(engine::SceneObject& inTransform, const engine::Vector3& inOffset = {});

	// Makes targets harder to follow for bots. Set by the backend.
	static inline float PredictabilityPenalization = 0.4f;
	static inline bool LatencyPermittedForBots = true;

	bool UseAimLatency = false;

	// The target's actual position.
	engine::Vector3 Point() const;
	void SetPoint(const engine::Vector3& inPoint);
	engine::SceneObject* GetTransform() const { return m_Transform.Get(); }
	void SetTransform(engine::SceneObject* inTransform);
	// Switches to a fixed point.
	void Set(const engine::Vector3& inPoint);
	void Set(const Position& inOther) { Set(inOther.Point()); }
	// With aim latency, call it every frame, because each call records the object's position. nullptr keeps the last
	// position as a fixed point.
	void Set(engine::SceneObject* inTransform, bool inUsesLatency);

	// Point to aim at, with aim latency.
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

	engine::Vector3 m_StoredPosition; // fixed point, or offset from the object
	engine::Ref<engine::SceneObject> m_Transform;
	std::vector<engine::Vector3> m_LastPositions;  // oldest first
	std::vector<engine::Vector3> m_LastVelocities; // differences of consecutive positions
};
