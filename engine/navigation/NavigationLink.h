#pragma once

#include "engine/core/Component.h"

namespace engine
{

// An off-mesh link from its object to another one: a jump, a drop or a vault. Path searches use it while it is enabled.
class NavigationLink : public Component
{
public:
	Vector3 StartPoint() const { return Holder().Position(); }
	Vector3 EndPoint() const;
	bool IsOneWay() const { return m_IsOneWay; }
	// 0 to 31. A search uses only links whose tag is in its mask.
	int Tag() const { return m_Tag; }

	// The cost factor of the crossing for the path's owner, relative to its length. Called whenever a search reaches
	// the link.
	virtual float GetConnectionCostMultiplier(int /*ownerID*/) { return 1.0f; }
	// Connects the link to the current navigation mesh. Also called for every link when the mesh changes.
	virtual void Apply(bool inForceNewCheck);

	static void Describe(TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

	SceneObject* End() const { return m_End.Get(); }
	void SetEnd(SceneObject* inEnd) { m_End = inEnd; }
	void SetOneWay(bool inIsOneWay) { m_IsOneWay = inIsOneWay; }

private:
	Ref<SceneObject> m_End;
	bool m_IsOneWay = false;
	int m_Tag = 0;
	bool m_IsJoined = false;
};

} // namespace engine
