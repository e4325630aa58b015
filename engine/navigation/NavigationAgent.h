#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

#include <memory>

namespace engine
{

class NavigationPath;

// Walks its object along a path at an even speed, for things without a mind or a body of their own.
class NavigationAgent final : public Component
{
public:
	// The way from where it stands; false when the place itself cannot be reached.
	bool CalculatePath(const Vector3& inPlace, std::shared_ptr<NavigationPath>& outPath) const;
	void SetPath(std::shared_ptr<NavigationPath> inPath);
	// As near as it gets. Without any way it stays where it is.
	void SetDestination(const Vector3& inPlace);

	// Along the path; 0 without one.
	float RemainingDistance() const;
	const Vector3& Velocity() const { return m_Velocity; }

	void HandleUpdate() override;

	static void Describe(TypeDescription& outType);

private:
	float m_Speed = 2.0f; // metres a second
	std::shared_ptr<NavigationPath> m_Path;
	std::size_t m_NextPoint = 0;
	Vector3 m_Velocity;
};

} // namespace engine
