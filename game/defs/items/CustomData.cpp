/*
 * Turns an item's custom data from JSON text into a node for the caller's reader, and keeps
 * exceptions from either of them away from the caller.
 */
#include "game/defs/items/CustomData.h"

#include "engine/core/Log.h"
#include "game/core/data/DataNodeJson.h"

void ReadCustomData(const std::string& inCustomData, const std::function<void(const DataParsing::DataNode&)>& inRead)
{
	using DataParsing::DataNodeJson;
	if (inCustomData.empty() || inCustomData == "null")
	{
		return;
	}
	try
	{
		if (const auto node = DataNodeJson::FromSanitizedJson(inCustomData, DataNodeJson::OuterNode::Keep))
		{
			inRead(*node);
			return;
		}
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(error.what());
	}
	// Reached when the parser returns no node and also after a caught exception, so the raw text
	// is logged in both cases.
	engine::Log::Error("Customdata json creation failed");
	engine::Log::Information(inCustomData);
}
