#pragma once

#include "game/core/messages/Messenger.h"

#include <any>
#include <map>

// Messenger for lasting values (sticky events): stores the latest value of each message, and sends it to listeners that
// are added later. Sender and listeners must use the same type of value.
class DataConnector
{
public:
	template <class Value>
	static void UpdateData(Messages inMessage, Value inValue)
	{
		Messenger<Value>::Broadcast(inMessage, inValue);
		EventTable()[inMessage] = std::move(inValue);
	}

	template <class Value>
	static void AddListener(Messages inMessage, typename Messenger<Value>::Listener inListener)
	{
		Messenger<Value>::AddListener(inMessage, inListener);
		if (const auto stored = EventTable().find(inMessage); stored != EventTable().end())
		{
			inListener(std::any_cast<Value>(stored->second));
		}
	}

	// The stored value stays.
	template <class Value>
	static void RemoveListener(Messages inMessage, const typename Messenger<Value>::Listener& inListener)
	{
		Messenger<Value>::RemoveListener(inMessage, inListener);
	}

private:
	static std::map<Messages, std::any>& EventTable();
};
