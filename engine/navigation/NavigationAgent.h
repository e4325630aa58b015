#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

#include <memory>

namespace engine
{

class NavigationPath;

// Moves its object along a path at a constant speed. For objects without AI and character controller.
class NavigationAgent final : public Component
{
public:
	// Finds a path from the object's position. Returns false if the target itself can't be reached.
	bool CalculatePath(const Vector3& inPlace, std::shared_ptr<NavigationPath>& outPath) const;
	void SetPath(std::shared_ptr<NavigationPath> inPath);
	// Walks as near to the target as possible. Stays where it is if there is no path.
	void SetDestination(const Vector3& inPlace);

	// Metres along the path; 0 without one.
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
