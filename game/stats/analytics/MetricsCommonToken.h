#pragma once

#include "engine/net/ProtocolToken.h"

#include <string>
#include <vector>

// The parameters of an analytics event, by type. An empty list counts as missing.
struct MetricsCommonToken final : engine::ProtocolToken
{
	MetricsCommonToken() = default;
	MetricsCommonToken(std::vector<std::string> inStrings, std::vector<int> inInts, std::vector<float> inFloats)
	    : m_StringList(std::move(inStrings)), m_IntList(std::move(inInts)), m_FloatList(std::move(inFloats))
	{
	}

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	std::vector<std::string> m_StringList;
	std::vector<int> m_IntList;
	std::vector<float> m_FloatList;
};
