#pragma once

#include "engine/core/Component.h"
#include "engine/core/Subscriptions.h"

#include <memory>
#include <vector>

namespace engine
{
class CharacterController;
class NavigationPath;
class PathSeeker;
class RigidBody;
} // namespace engine

// Path following: requests a path to a target (pathfinding) and follows it, waypoint by waypoint. By itself it moves
// and turns its own object; characters only take their speed and direction from it.
class PathFollower : public engine::Component
{
public:
	// The navigation graphs that a search may use. There is only one, so all values mean the same.
	enum class GraphMask : int
	{
		Default = 1,
		Links = 2,
		Drone = 4,
		All = -1
	};

	float Speed() const { return m_Speed; }
	int SceneObjectID() const { return m_SceneObjectID; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleUpdate() override;

protected:
	using PathHandle = std::shared_ptr<engine::NavigationPath>;

	virtual void SearchPath();
	virtual PathHandle ConstructPath(const engine::Vector3& inStart, const engine::Vector3& inEnd);
	virtual void OnTargetReached() {}
	virtual void OnPathComplete(const PathHandle& inPath);
	// Takes over the path. Returns false if the search failed.
	virtual bool ClaimPath(const PathHandle& inPath);
	virtual engine::Vector3 GetFeetPosition() const;
	virtual float GetSpeedMultiplierFromDirection(const engine::Vector3& inDirection,
	                                              const engine::Vector3& inForward) const;
	void RotateTowards(const engine::Vector3& inDirection);

	// Returns a velocity in the direction that the body faces: slower near the next point, and while the path leads
	// elsewhere. Skips waypoints that were reached.
	engine::Vector3 CalculateVelocity(const engine::Vector3& inPosition);

	// --- From the template ---
	float m_RepathRate = 0.5f; // minimum seconds between two searches
	float m_Speed = 3.0f;      // metres a second
	float m_TurningSpeed = 5.0f;
	float m_SlowdownDistance = 0.6f;
	float m_PickNextWaypointDist = 1.0f;
	float m_ForwardLook = 1.0f;
	float m_EndReachedDistance = 0.2f;
	float m_MinMoveScale = 0.05f;
	bool m_ClosestOnPathCheck = true;

	// --- State ---
	engine::Vector3 m_Target; // zero: none
	bool m_CanSearch = true;
	bool m_CanMove = true;
	bool m_CanSearchAgain = true; // no search is running
	engine::Ref<engine::PathSeeker> m_Seeker;
	engine::Ref<engine::SceneObject> m_MovedTransform;
	PathHandle m_Path;
	int m_CurrentWaypointIndex = 0;
	bool m_TargetReached = false;
	std::vector<engine::Vector3> m_CustomVectorPath; // used instead of a searched path
	engine::Vector3 m_TargetPoint;
	engine::Vector3 m_TargetDirection;

private:
	engine::Task RepeatTrySearchPath(int inTaskID);
	float TrySearchPath();
	void CheckClosestOnPath(engine::Vector3 inFrom);
	engine::Vector3 Follow(std::vector<engine::Vector3>& ioPoints, const engine::Vector3& inPosition);
	engine::Vector3 CalculateTargetPoint(const engine::Vector3& inPosition, engine::Vector3 inA,
	                                     engine::Vector3 inB) const;

	engine::Ref<engine::CharacterController> m_Controller;
	engine::Subscriptions m_SeekerSubscription;
	engine::Ref<engine::RigidBody> m_Rigid;
	int m_SceneObjectID = 0;
	int m_SearchTaskID = 0;
	bool m_StartHasRun = false;
	double m_LastRepath = -9999.0;
	engine::Vector3 m_LastFoundWaypointPosition;
	double m_LastFoundWaypointTime = -9999.0;
};
