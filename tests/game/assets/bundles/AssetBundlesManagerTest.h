#pragma once

#include "engine/core/Storage.h"
#include "engine/render/Material.h"
#include "game/assets/bundles/AssetBundlesManager.h"

#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

class AssetBundlesManagerTest : public ::testing::Test
{
protected:
	AssetBundlesManagerTest()
	{
		for (const char* name : {"Gui/Red", "Gui/Green", "Gui/Blue"})
		{
			engine::Storage::Write(std::string(name) + ".material", "<Material Shader=\"Lit\"/>");
		}
		engine::Resources::SetDataFolder(engine::Storage::Folder());
	}

	static auto Ask(const char* inPath, int inPriority)
	{
		return AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::Material>(inPriority, inPath, true);
	}

	LogLines m_Log;
};
