#pragma once

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/render/Renderer.h"

#include <algorithm>
#include <memory>
#include <vector>

// Reference-counted switch for an object that belongs to several sectors: it is on while any of them is shown. Each
// object has a single switch in the whole process, which all its sectors use.
template <class Object>
class SharedObject
{
public:
	explicit SharedObject(Object& inObject) : m_Object(&inObject) {}
	virtual ~SharedObject() = default;

	Object* GetObject() const { return m_Object.Get(); }

	void AddRefCount()
	{
		if (m_Counter++ == 0)
		{
			Switch(true);
		}
	}
	void RemRefCount()
	{
		if (--m_Counter < 0)
		{
			engine::Log::Error("Invalid RefCounts!");
			m_Counter = 0;
		}
		if (m_Counter == 0)
		{
			Switch(false);
		}
	}

protected:
	virtual void Switch(bool inIsOn) = 0;

	engine::Ref<Object> m_Object;

private:
	int m_Counter = 0;
};

// Switches only the component.
template <class Object>
class SharedBehavior final : public SharedObject<Object>
{
public:
	using SharedObject<Object>::SharedObject;

	static void SwitchAlone(Object& outObject, bool inIsOn) { outObject.SetEnabled(inIsOn); }

protected:
	void Switch(bool inIsOn) override
	{
		if (this->m_Object)
		{
			SwitchAlone(*this->m_Object, inIsOn);
		}
	}
};
using SharedRenderer = SharedBehavior<engine::Renderer>;

// Switches the component's object, including its children.
template <class Object>
class SharedComponent final : public SharedObject<Object>
{
public:
	explicit SharedComponent(Object& inObject) : SharedObject<Object>(inObject), m_CachedSceneObject(&inObject.Holder())
	{
	}

	static void SwitchAlone(Object& outObject, bool inIsOn) { outObject.Holder().SetActive(inIsOn); }

protected:
	void Switch(bool inIsOn) override
	{
		if (m_CachedSceneObject)
		{
			m_CachedSceneObject->SetActive(inIsOn);
		}
	}

private:
	engine::Ref<engine::SceneObject> m_CachedSceneObject;
};

// Registry of the shared switches, by type.
template <class Shared, class Object>
class SharedObjectManager
{
public:
	static std::shared_ptr<Shared> GetObjectFor(Object& inObject)
	{
		const auto found = std::find_if(m_SharedObjects.begin(), m_SharedObjects.end(),
		                                [&](const auto& inShared) { return inShared->GetObject() == &inObject; });
		return found != m_SharedObjects.end() ? *found
		                                      : m_SharedObjects.emplace_back(std::make_shared<Shared>(inObject));
	}
	// Other owners of the switch may continue to use it.
	static bool RemoveObject(const std::shared_ptr<Shared>& inShared)
	{
		return std::erase(m_SharedObjects, inShared) > 0;
	}

private:
	static inline std::vector<std::shared_ptr<Shared>> m_SharedObjects;
};

struct SharedRendererManager
{
	using Switches = SharedObjectManager<SharedRenderer, engine::Renderer>;

	static std::shared_ptr<SharedRenderer> GetSharedRendererFor(engine::Renderer& inRenderer)
	{
		return Switches::GetObjectFor(inRenderer);
	}
	static bool RemoveSharedRenderer(const std::shared_ptr<SharedRenderer>& inShared)
	{
		return Switches::RemoveObject(inShared);
	}
};
