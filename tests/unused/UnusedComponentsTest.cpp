#include "engine/core/Check.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <string>
#include <vector>

namespace
{

// Returns the names of all components that the source files of unused/ register.
std::vector<std::string> UnusedComponents()
{
	const std::regex registration(R"reg(\bRegistration<[^(]*\(\s*"(\w+)"\))reg");
	std::vector<std::string> names;
	for (const auto& file : std::filesystem::recursive_directory_iterator("unused"))
	{
		if (!file.is_regular_file())
		{
			continue;
		}
		std::ifstream source(file.path());
		const std::string text(std::istreambuf_iterator<char>(source), {});
		for (std::sregex_iterator found(text.begin(), text.end(), registration); found != std::sregex_iterator();
		     ++found)
		{
			names.push_back((*found)[1]);
		}
	}
	return names;
}

// Each component gets an object of its own.
void RunScene(const std::vector<std::string>& inNames)
{
	std::vector<engine::Ref<engine::Component>> components;
	for (const std::string& name : inNames)
	{
		engine::Log::Information("Creates a " + name); // after a crash, the last line names the component
		const engine::ComponentType* type = engine::ComponentType::Find(name);
		ASSERT_NE(type, nullptr) << name;
		components.emplace_back(engine::SceneObject::Create(name).AddComponent(*type));
	}
	RunSeconds(1.0);
	for (const bool isEnabled : {false, true})
	{
		for (const engine::Ref<engine::Component>& component : components)
		{
			if (component)
			{
				component->SetEnabled(isEnabled);
			}
		}
		RunFrame();
	}
	engine::Scenes::Clear();
	RunFrame();
}

} // namespace

// Components may log that a field is missing, but must not crash the game.
TEST(UnusedComponentsTest, RunAndEndWithoutTheirFields)
{
	engine::ThrowFailedChecks();
	const LogLines log;
	const std::vector<std::string> names = UnusedComponents();
	ASSERT_GT(names.size(), 100u);
	for (const std::string& name : names)
	{
		RunScene({name});
	}
	RunScene(names);
}
