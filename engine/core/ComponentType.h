#pragma once

#include "engine/core/Component.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine
{

class ValueSource;

// The argument that an animation event or a button click passes to the operation it names.
struct OperationArgument
{
	double Number = 0.0;
	std::string_view Text;
};

namespace details
{
// A field that data files can set.
struct Field
{
	std::string Name;
	// Parses the value once and returns a function that writes it into a component. Empty for fields that must be read
	// for each instance.
	std::function<std::function<void(Component&)>(const ValueSource&)> Parse;
	std::function<void(Component&, const ValueSource&)> Read;
};

struct Operation
{
	std::string Name;
	std::function<void(Component&, const OperationArgument&)> Call;
};
} // namespace details

// Reflection data of a component class: its name, fields, operations and overridden callbacks.
class ComponentType
{
public:
	enum Callbacks : std::uint32_t
	{
		STARTED = 1,
		PHYSICS_STEP = 2,
		UPDATE = 4,
		LATE_UPDATE = 8,
		TRIGGER = 16,
		CONTACT = 32,
		ANIMATION = 64
	};

	template <class T>
	static const ComponentType& Of()
	{
		return Of(typeid(T));
	}
	static const ComponentType& Of(std::type_index inClass);
	// Returns nullptr if no class is registered by that name.
	static const ComponentType* Find(std::string_view inName);
	static std::vector<const ComponentType*> All();

	const std::string& Name() const { return m_Name; }
	std::type_index Class() const { return m_Class; }
	std::uint32_t OverriddenCallbacks() const { return m_Callbacks; }
	// Components with lower numbers are created and updated first.
	int ExecutionOrder() const { return m_ExecutionOrder; }
	const details::Field* FindField(std::string_view inName) const;
	const details::Operation* FindOperation(std::string_view inName) const;
	std::unique_ptr<Component> Make() const { return m_Make(); }

private:
	friend class ComponentRegistry;
	friend class TypeDescription;

	std::string m_Name;
	std::type_index m_Class = typeid(void);
	std::uint32_t m_Callbacks = 0;
	int m_ExecutionOrder = 0;
	std::function<std::unique_ptr<Component>()> m_Make;
	std::vector<details::Field> m_Fields;
	std::vector<details::Operation> m_Operations;
};

// The execution order of a component class. Classes that aren't listed have 0.
struct ExecutionEntry
{
	const char* ComponentName;
	int Order;
};

class ComponentRegistry
{
public:
	// Call it before the first scene is loaded. Logs an error for unknown names.
	static void SetExecutionOrder(const ExecutionEntry* inEntries, std::size_t inCount);

	static void Register(std::string inName, std::type_index inClass, std::uint32_t inCallbacks,
	                     std::function<std::unique_ptr<Component>()> inMake,
	                     const std::function<void(TypeDescription&)>& inDescribe);
};

namespace details
{
// A class is only called back if it or a base class below Component overrides the callback: the member pointer then has
// another type.
template <class T>
constexpr std::uint32_t OverriddenCallbacks()
{
	std::uint32_t callbacks = 0;
	const auto add = [&callbacks](auto inMember, auto inBase, std::uint32_t inFlag) {
		callbacks |= std::is_same_v<decltype(inMember), decltype(inBase)> ? 0 : inFlag;
	};
	add(&T::HandleStarted, &Component::HandleStarted, ComponentType::STARTED);
	add(&T::HandlePhysicsStep, &Component::HandlePhysicsStep, ComponentType::PHYSICS_STEP);
	add(&T::HandleUpdate, &Component::HandleUpdate, ComponentType::UPDATE);
	add(&T::HandleAnimation, &Component::HandleAnimation, ComponentType::ANIMATION);
	add(&T::HandleLateUpdate, &Component::HandleLateUpdate, ComponentType::LATE_UPDATE);
	add(&T::HandleTriggerEntered, &Component::HandleTriggerEntered, ComponentType::TRIGGER);
	add(&T::HandleTriggerStays, &Component::HandleTriggerStays, ComponentType::TRIGGER);
	add(&T::HandleTriggerLeft, &Component::HandleTriggerLeft, ComponentType::TRIGGER);
	add(&T::HandleContactBegan, &Component::HandleContactBegan, ComponentType::CONTACT);
	add(&T::HandleContactStays, &Component::HandleContactStays, ComponentType::CONTACT);
	return callbacks;
}
} // namespace details

// Registers a component class by its name. Define one constant at namespace scope in the class's source file.
template <class T>
class Registration
{
public:
	explicit Registration(std::string inName)
	{
		ComponentRegistry::Register(
		    std::move(inName), typeid(T), details::OverriddenCallbacks<T>(), [] { return std::make_unique<T>(); },
		    [](TypeDescription& outType) {
			    if constexpr (requires { T::Describe(outType); })
			    {
				    T::Describe(outType);
			    }
		    });
	}
};

} // namespace engine
