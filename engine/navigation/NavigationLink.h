#pragma once

#include "engine/core/Component.h"

namespace engine
{

// A way across a place that nobody walks over: a leap, a drop, a railing. It leads from its own object to another one.
// While it is switched on, path searches may use it.
class NavigationLink : public Component
{
public:
	Vector3 StartPoint() const { return Holder().Position(); }
	Vector3 EndPoint() const;
	bool IsOneWay() const { return m_IsOneWay; }
	// 0 to 31; a search crosses only links whose tag is in its mask.
	int Tag() const { return m_Tag; }

	// How much dearer than its length the crossing is for a path of that owner. Asked whenever a search gets to it.
	virtual float GetConnectionCostMultiplier(int /*ownerID*/) { return 1.0f; }
	// Joins the link to the navigation mesh there is. A new mesh calls it for every link.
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
