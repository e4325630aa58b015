#include "game/stats/analytics/MetricsCommonToken.h"

#include "engine/net/BitStream.h"

void MetricsCommonToken::Write(engine::BitWriter& outPacket) const
{
	outPacket.WriteInt(static_cast<int>(m_StringList.size()));
	outPacket.WriteInt(static_cast<int>(m_IntList.size()));
	outPacket.WriteInt(static_cast<int>(m_FloatList.size()));
	for (const std::string& text : m_StringList)
	{
		outPacket.WriteUtf8(text);
	}
	for (const int number : m_IntList)
	{
		outPacket.WriteInt(number);
	}
	for (const float number : m_FloatList)
	{
		outPacket.WriteFloat(number);
	}
}

void MetricsCommonToken::Read(engine::BitReader& inPacket)
{
	m_StringList.resize(static_cast<std::size_t>(inPacket.ReadCount(16)));
	m_IntList.resize(static_cast<std::size_t>(inPacket.ReadCount(32)));
	m_FloatList.resize(static_cast<std::size_t>(inPacket.ReadCount(32)));
	for (std::string& text : m_StringList)
	{
		text = inPacket.ReadUtf8();
	}
	for (int& number : m_IntList)
	{
		number = inPacket.ReadInt();
	}
	for (float& number : m_FloatList)
	{
		number = inPacket.ReadFloat();
	}
}
