#pragma once

#include "engine/core/Storage.h"
#include "game/assets/loading/AssetManager.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

constexpr const char* LISTS = R"(
<Lists>
	<m_AllAssetBundlesList>
		<Item m_AssetType="Characters"><m_AssetHolderList>
			<Item m_AssetName="Statue"><m_AssetFiles><Item m_AssetFile="Statue"><m_Dependencies><Item m_AssetType="Weapons" m_AssetName="Paint"/></m_Dependencies></Item></m_AssetFiles></Item>
			<Item m_AssetName="Bust"><m_AssetFiles><Item m_AssetFile="Bust"><m_Dependencies><Item m_AssetType="Weapons" m_AssetName="Paint"/></m_Dependencies></Item></m_AssetFiles></Item>
			<Item m_AssetName="Orphan"><m_AssetFiles><Item m_AssetFile="Statue"><m_Dependencies><Item m_AssetType="Weapons" m_AssetName="Lost"/></m_Dependencies></Item></m_AssetFiles></Item>
		</m_AssetHolderList></Item>
	</m_AllAssetBundlesList>
	<m_AllResourcesList>
		<Item m_AssetType="Characters"><m_AssetHolderList>
			<Item m_AssetName="Guard"><m_AssetFiles><Item m_AssetFile="GuardLow"/><Item/><Item m_AssetFile="GuardHigh"/></m_AssetFiles></Item>
			<Item m_AssetName="Ghost"><m_AssetFiles><Item m_AssetFile="Ghost"/></m_AssetFiles></Item>
		</m_AssetHolderList></Item>
		<Item m_AssetType="Weapons" m_TakesFolder="true"/>
	</m_AllResourcesList>
</Lists>)";

class AssetManagerTest : public ::testing::Test
{
protected:
	using AssetManager = Fetchwell::AssetLoading::AssetManager;

	AssetManagerTest()
	{
		engine::Storage::Write("Lists.assets", LISTS);
		for (const char* name :
		     {"Characters/GuardLow", "Characters/GuardHigh", "Weapons/Bow", "Weapons/Axe", "Weapons/Net"})
		{
			engine::Storage::Write("templates/" + std::string(name) + ".xml",
			                       "<Object name=\"" + std::string(name) + "\"/>");
		}
		MakeTemplate("Manager",
		             "<Object name=\"Manager\"><AssetManager_Wrapper m_AssetManagerData=\"Lists\"/></Object>")
		    .Instantiate();
		RunFrame();
	}

	// Returns a callback that records the delivered asset and the frame.
	AssetManager::OnLoadingFinished<engine::Template> Note(const std::string& inWho)
	{
		return [this, inWho](std::shared_ptr<engine::Template> inAsset) {
			m_Arrivals.push_back(inWho + ": " + (inAsset != nullptr ? inAsset->Name() : "none"));
			m_Frames.push_back(engine::Time::FrameCount());
		};
	}
	void Ask(AssetManager::AssetType inType, const char* inName, AssetManager::Priority inPriority, const char* inWho,
	         LODDefs::LOD inQuality = LODDefs::LOD::High)
	{
		AssetManager::GetAssetFromResource<engine::Template>(inType, inName, inQuality, inPriority, Note(inWho));
	}

	LogLines m_Log;
	std::vector<std::string> m_Arrivals;
	std::vector<std::int64_t> m_Frames;
};

// As tools/make-bundle writes it.
inline void WriteBundle(const std::string& inFile, const std::vector<std::pair<std::string, std::string>>& inFiles)
{
	std::string content = "HeistBundle 1\n";
	for (const auto& [path, text] : inFiles)
	{
		content += std::to_string(text.size()) + " " + path + "\n" + text;
	}
	engine::Storage::Write(inFile, content);
}
