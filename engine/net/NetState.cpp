#include "engine/net/NetState.h"

#include "engine/animation/Animator.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Network.h"

#include <algorithm>

namespace engine
{

void TransformBinding::SetObject(SceneObject* inObject)
{
	m_Object = inObject;
}

PropertySet NetState::Find(std::string_view inPath) const
{
	PropertySet found;
	for (const Property& property : Type().Properties())
	{
		if (property.Path == inPath)
		{
			found.set(static_cast<std::size_t>(property.Index));
		}
	}
	if (found.none())
	{
		throw NetError(Type().Name() + " has no property '" + std::string(inPath) + "'");
	}
	return found;
}

void NetState::AddCallback(std::string_view inPath, Callback<void()> inCallback)
{
	m_Callbacks.push_back({Find(inPath), std::move(inCallback), ++m_CallbackCount});
}

void NetState::RemoveAllCallbacks()
{
	m_Callbacks.clear();
}

void NetState::RunCallbacks(const PropertySet& inChanged)
{
	m_EverChanged |= inChanged;
	std::vector<Listener> due;
	for (Listener& listener : m_Callbacks)
	{
		const PropertySet& news = std::exchange(listener.IsNew, false) ? m_EverChanged : inChanged;
		if ((listener.Properties & news).any())
		{
			due.push_back(listener);
		}
	}
	for (const Listener& listener : due)
	{
		// A callback may detach the entity, which removes all callbacks. Those must not be called any more.
		const bool isListed = std::any_of(m_Callbacks.begin(), m_Callbacks.end(),
		                                  [&](const Listener& inOther) { return inOther.Number == listener.Number; });
		if (!isListed)
		{
			continue;
		}
		try
		{
			listener.Call();
		}
		catch (const std::exception& error)
		{
			LogListenerError(error, listener.Call.Owner());
		}
	}
}

void NetState::SetAnimator(Animator* inAnimator)
{
	m_Animator = inAnimator;
}

TransformBinding& NetState::Transform(int inProperty)
{
	const auto index = static_cast<std::size_t>(Type().OwnProperties() + inProperty);
	m_Transforms.resize(std::max(m_Transforms.size(), index + 1));
	return m_Transforms[index];
}

void NetState::Clear()
{
	NetObject::Clear();
	m_Callbacks.clear();
	m_EverChanged.reset();
	m_Transforms.clear();
	m_Animator = nullptr;
}

} // namespace engine
