#pragma once

#include "engine/core/Event.h"
#include "engine/core/Trackable.h"
#include "engine/net/NetObject.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class Animator;
class NetEntity;
class SceneObject;

// Ties a transform property to a scene object: the owner's object is sent, the others' objects follow it.
class TransformBinding
{
public:
	void SetObject(SceneObject* inObject);
	SceneObject* Object() const { return m_Object.Get(); }

private:
	Ref<SceneObject> m_Object;
};

// The replicated values of an attached entity. The owner sets them in each simulation step; elsewhere they follow.
class NetState : public NetObject
{
public:
	using NetObject::NetObject;

	// Told after the whole update has been applied, on every peer; one added later than the value came in is told once
	// of what is there. The path is the property's name, or "Players[].Name" for any element's.
	void AddCallback(std::string_view inPath, Callback<void()> inCallback);
	template <class Object, class Member>
	void AddCallback(std::string_view inPath, Object* inObject, Member inMember)
	{
		AddCallback(inPath, Callback<void()>(inObject, inMember));
	}
	void RemoveAllCallbacks();

	// The animator that the animator parameters mirror; none for nobody.
	void SetAnimator(Animator* inAnimator);
	Animator* BoundAnimator() const { return m_Animator.Get(); }

	TransformBinding& Transform(int inProperty);

	void Clear() override;

	// --- For the layer ---
	void RunCallbacks(const PropertySet& inChanged);

private:
	struct Listener
	{
		PropertySet Properties;
		Callback<void()> Call;
		int Number;
		bool IsNew = true;
	};

	// The properties of that path: several when it leads into an array.
	PropertySet Find(std::string_view inPath) const;

	std::vector<Listener> m_Callbacks;
	int m_CallbackCount = 0;
	PropertySet m_EverChanged; // since the entity was attached
	std::vector<TransformBinding> m_Transforms;
	Ref<Animator> m_Animator;
};

} // namespace engine
