// The metadata of each event for the network layer.

#include "game/net/schema/BackendEvents.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/ResultEvents.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/TypeRow.h"

using engine::EventSender;
using engine::FloatCompression;
using engine::NetType;
using engine::Property;
using engine::TextEncoding;

// clang-format off
#define EVENT(Id, Name, GlobalCreator, EntityCreator, GlobalAccepted, EntityAccepted, Key) \
	const NetType& Name::Meta() \
	{ \
		static const NetType META(schema::RowOf<Name>(NetType::Kind::Event, Id, #Name, Key) \
			.Events(EventSender::GlobalAccepted, EventSender::EntityAccepted, schema::DispatchTo<Name>)
#define NOT_RELAYED .Requests()
#define RELAY_LIMIT(Most) .LimitRelay(Most)
#define END .Take()); return META; }
#define FIELD(Index, Kind, Name, ...) .Add(Index, __VA_ARGS__)
#include "game/net/schema/table/Words.inc"
#include "game/net/schema/table/Events.inc"
#include "game/net/schema/table/ClearWords.inc"
