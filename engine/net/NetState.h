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

// Binds a transform property to a scene object: the owner sends the object's pose, and the other peers' objects follow
// it.
class TransformBinding
{
public:
	void SetObject(SceneObject* inObject);
	SceneObject* Object() const { return m_Object.Get(); }

private:
	Ref<SceneObject> m_Object;
};

// The replicated state of an attached entity. The owner sets its properties in each simulation step; the other peers
// receive them.
class NetState : public NetObject
{
public:
	using NetObject::NetObject;

	// Called on every peer when the property changes, after the whole update has been applied. A callback that is added
	// later is called once for the existing value. The path is the property's name, or "Players[].Name" for all
	// elements of an array.
	void AddCallback(std::string_view inPath, Callback<void()> inCallback);
	template <class Object, class Member>
	void AddCallback(std::string_view inPath, Object* inObject, Member inMember)
	{
		AddCallback(inPath, Callback<void()>(inObject, inMember));
	}
	void RemoveAllCallbacks();

	// The animator that the animator parameters are bound to, or nullptr.
	void SetAnimator(Animator* inAnimator);
	Animator* BoundAnimator() const { return m_Animator.Get(); }

	TransformBinding& Transform(int inProperty);

	void Clear() override;

	// --- For engine/net ---
	void RunCallbacks(const PropertySet& inChanged);

private:
	struct Listener
	{
		PropertySet Properties;
		Callback<void()> Call;
		int Number;
		bool IsNew = true;
	};

	// The properties with that path: several if it leads into an array.
	PropertySet Find(std::string_view inPath) const;

	std::vector<Listener> m_Callbacks;
	int m_CallbackCount = 0;
	PropertySet m_EverChanged; // since the entity was attached
	std::vector<TransformBinding> m_Transforms;
	Ref<Animator> m_Animator;
};

} // namespace engine
