#pragma once

#include "engine/core/Scene.h"
#include "engine/core/Template.h"

#include "tests/support/LogLines.h"
#include "tests/support/OwnData.h"

#include <gtest/gtest.h>

class StartUpPartsTest : public testing::Test
{
protected:
	~StartUpPartsTest() override { engine::Scenes::Clear(); }

	static engine::SceneObject& MakePart(const std::string& inText)
	{
		ReplaceData("templates/Menu/StartUpPart.xml", inText);
		return *engine::Template::Load("Menu/StartUpPart").Instantiate();
	}

	LogLines m_Log;
};
