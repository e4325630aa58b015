#include "engine/core/ComponentType.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <deque>
#include <map>
#include <stdexcept>
#include <unordered_map>

namespace engine
{

namespace
{

struct Registry
{
	std::deque<ComponentType> Types;
	std::unordered_map<std::type_index, const ComponentType*> ByClass;
	std::map<std::string, const ComponentType*, std::less<>> ByName;
};

Registry& TheRegistry()
{
	static Registry registry;
	return registry;
}

template <class Entry>
const Entry* FindByName(const std::vector<Entry>& inEntries, std::string_view inName)
{
	// The last entry wins, so that a derived class can redefine a field of its base.
	const auto found = std::find_if(inEntries.rbegin(), inEntries.rend(),
	                                [&](const Entry& inEntry) { return inEntry.Name == inName; });
	return found != inEntries.rend() ? &*found : nullptr;
}

} // namespace

const ComponentType& ComponentType::Of(std::type_index inClass)
{
	const auto found = TheRegistry().ByClass.find(inClass);
	if (found == TheRegistry().ByClass.end())
	{
		throw std::logic_error(std::string("this component class is not registered: ") + inClass.name());
	}
	return *found->second;
}

const ComponentType* ComponentType::Find(std::string_view inName)
{
	const auto found = TheRegistry().ByName.find(inName);
	return found != TheRegistry().ByName.end() ? found->second : nullptr;
}

std::vector<const ComponentType*> ComponentType::All()
{
	std::vector<const ComponentType*> all;
	for (const auto& [name, type] : TheRegistry().ByName)
	{
		all.push_back(type);
	}
	return all;
}

const details::Field* ComponentType::FindField(std::string_view inName) const
{
	return FindByName(m_Fields, inName);
}

const details::Operation* ComponentType::FindOperation(std::string_view inName) const
{
	return FindByName(m_Operations, inName);
}

void ComponentRegistry::SetExecutionOrder(const ExecutionEntry* inEntries, std::size_t inCount)
{
	for (ComponentType& type : TheRegistry().Types)
	{
		const ExecutionEntry* entry = std::find_if(inEntries, inEntries + inCount, [&](const ExecutionEntry& inEntry) {
			return type.m_Name == inEntry.ComponentName;
		});
		type.m_ExecutionOrder = entry != inEntries + inCount ? entry->Order : 0;
	}
	for (std::size_t i = 0; i < inCount; ++i)
	{
		if (!TheRegistry().ByName.contains(inEntries[i].ComponentName))
		{
			Log::Error("Execution order: unknown component class " + std::string(inEntries[i].ComponentName));
		}
	}
}

void ComponentRegistry::Register(std::string inName, std::type_index inClass, std::uint32_t inCallbacks,
                                 std::function<std::unique_ptr<Component>()> inMake,
                                 const std::function<void(TypeDescription&)>& inDescribe)
{
	Registry& registry = TheRegistry();
	if (registry.ByName.contains(inName))
	{
		throw std::logic_error("two component classes are registered as " + inName);
	}
	ComponentType& type = registry.Types.emplace_back();
	type.m_Name = std::move(inName);
	type.m_Class = inClass;
	type.m_Callbacks = inCallbacks;
	type.m_Make = std::move(inMake);
	TypeDescription description(type);
	inDescribe(description);
	registry.ByClass[inClass] = &type;
	registry.ByName[type.m_Name] = &type;
}

} // namespace engine
