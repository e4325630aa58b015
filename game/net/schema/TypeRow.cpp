/*
 * Collects the description of a network type through chained calls, which the table macros
 * generate. The constructor fills in the identity, Extends brings in the parent's properties, and
 * the other calls add to that until Take moves the result out. Numbers written in the tables are
 * compared with the actual positions, so a misplaced row throws when its type's metadata is built.
 */
#include "game/net/schema/TypeRow.h"

#include <stdexcept>
#include <string_view>

namespace schema
{

namespace
{

// Converts hexadecimal digits to bytes, in the order of the text.
engine::TypeKey KeyFromText(std::string_view inDigits)
{
	engine::TypeKey key{};
	// Expects lowercase letters: "3f" becomes 3 * 16 + 15 = 63, while 'A' would count as -22. The
	// text must hold two digits for each byte of the key.
	const auto digit = [](char inCharacter) { return inCharacter <= '9' ? inCharacter - '0' : inCharacter - 'a' + 10; };
	for (std::size_t i = 0; i < key.size(); ++i)
	{
		key[i] = static_cast<std::uint8_t>(digit(inDigits[2 * i]) * 16 + digit(inDigits[2 * i + 1]));
	}
	return key;
}

} // namespace

TypeRow::TypeRow(engine::NetType::Kind inKind, int inId, const char* inName, const char* inKey,
                 std::type_index inObject, Make inMake)
{
	m_Row.Id = inId;
	m_Row.Key = KeyFromText(inKey);
	m_Row.Name = inName;
	m_Row.Kind = inKind;
	m_Row.Object = inObject;
	m_Row.Make = inMake;
}

TypeRow& TypeRow::Extends(const engine::NetType* inParent)
{
	if (inParent != nullptr)
	{
		// Replaces the whole list, so this has to run before the first Add. The type's own numbers
		// continue after the inherited ones: with 5 inherited properties, the first own index is
		// 5.
		m_Row.Properties = inParent->Properties();
	}
	return *this;
}

TypeRow& TypeRow::Events(engine::EventSender inGlobalAccepted, engine::EventSender inEntityAccepted,
                         Dispatch inDispatch)
{
	m_Row.GlobalSender = inGlobalAccepted;
	m_Row.EntitySender = inEntityAccepted;
	m_Row.Dispatch = inDispatch;
	// Overwrites the flag, so a call of Requests has to come after this one to last.
	m_Row.IsRequest = inGlobalAccepted == engine::EventSender::ClientsOnly;
	return *this;
}

TypeRow& TypeRow::Requests()
{
	m_Row.IsRequest = true;
	return *this;
}

TypeRow& TypeRow::LimitRelay(int inMostASecond)
{
	m_Row.RelayLimit = inMostASecond;
	return *this;
}

TypeRow& TypeRow::Add(int inIndex, engine::Property inProperty)
{
	// Compared before the insertion, so properties count from 0.
	Check(inIndex == static_cast<int>(m_Row.Properties.size()), inProperty.Name);
	m_Row.Properties.push_back(std::move(inProperty));
	return *this;
}

TypeRow& TypeRow::Spawns(const engine::FloatCompression& inPosition, const engine::FloatCompression& inRotation)
{
	m_Row.SpawnPosition = inPosition;
	m_Row.SpawnRotation = inRotation;
	return *this;
}

TypeRow& TypeRow::Nest(int inIndex, const std::string& inPath, const engine::NetType* inType, int inArrayIndex)
{
	m_Row.Objects.push_back({inType, inPath, inArrayIndex});
	// Compared after the insertion, so nested objects count from 1, unlike properties.
	Check(inIndex == static_cast<int>(m_Row.Objects.size()), inPath);
	return *this;
}

TypeRow& TypeRow::NestArray(int inIndex, const std::string& inName, const engine::NetType& inType, int inLength)
{
	// The array itself gets an entry without a type, ahead of its elements. The elements share the
	// path "Name[]" and differ in their array index.
	Nest(inIndex, inName, nullptr);
	for (int i = 0; i < inLength; ++i)
	{
		Nest(inIndex + 1 + i, inName + "[]", &inType, i);
	}
	return *this;
}

void TypeRow::Check(bool inIsInOrder, const std::string& inName) const
{
	if (!inIsInOrder)
	{
		throw std::logic_error(m_Row.Name + "::" + inName + " has a wrong number in the schema tables");
	}
}

} // namespace schema
