#include "realtime/client/Views.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "realtime/Client.h"

namespace Realtime {

using namespace Wire;

Views::~Views() {
    ForgetAll();
    SetPool(nullptr);
}

void Views::SetPool(ObjectPool* pool) {
    if (_pool) _pool->_client = nullptr;
    _pool = pool;
    if (pool) pool->_client = &_client;
}

// --- Objects ---

View* Views::Find(std::int32_t id) const {
    const auto view = _views.find(id);
    return view == _views.end() ? nullptr : view->second;
}

int Views::CountOf(std::int32_t owner) const {
    return int(std::ranges::count_if(_views,
                                     [=](const auto& entry) { return View::OwnerOf(entry.first) == owner; }));
}

std::int32_t Views::NextId(std::int32_t owner) {
    std::int32_t& last = owner == 0 ? _lastRoomNumber : _lastNumber;
    for (std::int32_t i = 1; i < MaxViewIds; ++i) {
        last = last % (MaxViewIds - 1) + 1;
        if (!_views.contains(owner * MaxViewIds + last)) return owner * MaxViewIds + last;
    }
    throw Engine::InvalidOperationError("there is no free view id");
}

View* Views::Make(const Instantiation& event, const List& data, const MessageInfo& info) {
    if (View* const old = Find(event.view)) Remove(*old);
    if (event.view < MaxViewIds) _lastRoomNumber = event.view;  // the next master continues from there
    if (!_pool) return nullptr;                                 // not an error, see Client::SetObjectPool
    View* view = nullptr;
    _client.Guard("an object pool",
                  [&] { view = _pool->Instantiate(event.name, event.position, event.rotation); });
    if (!view) {
        _client.RecordError("Room client: there is no object with the name " + event.name);
        return nullptr;
    }
    if (view->_client) {  // a registered object that is handed out again
        if (view->OwnerActorNumber() == 0 && event.view >= MaxViewIds) {
            _client.RecordError("Room client: a player cannot take over the room object " + event.name);
            return nullptr;
        }
        view->Forget();
    }
    view->_client = &_client;
    view->_id = event.view;
    view->_owner = _client.FindPlayer(View::OwnerOf(event.view));
    view->_data = std::make_shared<List>(data);
    view->_group = event.group;
    view->_lastStream = 0;
    _views[event.view] = view;
    MessageInfo viewInfo = info;
    viewInfo.view = view;
    if (_client.Guard("an instantiation callback", [&] { view->OnInstantiated(viewInfo); })) return view;
    // Calls must not reach an object that was never set up.
    Remove(*view);
    return nullptr;
}

void Views::Remove(View& view) {
    const std::int32_t id = view._id;
    _views.erase(id);
    if (_pool) _client.Guard("the return of an object", [&] { _pool->Destroy(view); });
    // The pool may already have handed the object out again.
    if (view._id == id) Forget(view);
}

void Views::RemoveAllOf(std::int32_t owner) {
    for (;;) {
        const auto view = _views.lower_bound(owner * MaxViewIds);
        if (view == _views.end() || View::OwnerOf(view->first) != owner) break;
        Remove(*view->second);
    }
}

void Views::Forget(View& view) {
    const auto entry = _views.find(view._id);
    if (entry != _views.end() && entry->second == &view) _views.erase(entry);
    view._client = nullptr;
    view._id = 0;
    view._owner = nullptr;
    view._data = nullptr;
}

void Views::ForgetAll() {
    while (!_views.empty()) Forget(*_views.begin()->second);
}

void Views::Run(const Call& call, const MessageInfo& info) {
    View* const view = Find(call.view);
    if (!view) return;
    MessageInfo viewInfo = info;
    viewInfo.view = view;
    viewInfo.isBuffered = call.isBuffered;
    view->OnCall(call.method, DecodeList(call.arguments, _client.Players()), viewInfo);
}

// --- Streams ---

void Views::AddItem(Engine::Bytes item) {
    const auto headerOf = [](const Engine::Bytes& bytes) {
        Reader reader(bytes);
        MessageId id;
        StreamHeader header;
        reader(id, header);
        return header;
    };
    if (!_client.IsMessageQueueRunning()) {
        // Only the newest item of each view is worth keeping.
        const StreamHeader header = headerOf(item);
        for (Engine::Bytes& held : _items) {
            const StreamHeader heldHeader = headerOf(held);
            if (heldHeader.view != header.view) continue;
            if (std::int32_t(header.sequence - heldHeader.sequence) > 0) held = std::move(item);
            return;
        }
    }
    _items.push_back(std::move(item));
}

void Views::ReadStreams() {
    while (_client.IsMessageQueueRunning() && _client.InRoom() && !_items.empty()) {
        const Engine::Bytes item = std::move(_items.front());
        _items.pop_front();
        _client.Guard("a stream item", [&] {
            Reader reader(item);
            MessageId id;
            StreamHeader header;
            reader(id, header);
            View* view = Find(header.view);
            if (!view || std::int32_t(header.sequence - view->_lastStream) <= 0) return;
            view->_lastStream = header.sequence;
            const List values = reader.ReadList(_client.Players());
            reader.ExpectEnd();
            MessageInfo info;
            info.timestamp = _client.WholeTimestamp(header.time);
            info.sender = view->_owner;
            info.view = view;
            info.senderActorNumber = view->OwnerActorNumber();
            info.number = header.sequence;
            view->OnReadStream(values, info);
        });
    }
}

void Views::WriteStreams(int rate, Link& link) {
    const auto now = double(link.Now());
    if (rate <= 0 || now < _nextStreams) return;
    const double interval = 1000.0 / rate;
    _nextStreams = std::max(_nextStreams + interval, now);  // after a long frame, don't catch up

    const PlayerRef& player = _client.LocalPlayer();
    std::vector<std::int32_t> own;  // callbacks may add or remove views
    for (const auto& [id, view] : _views) {
        if (view->_isStreaming && view->OwnerActorNumber() == player->ActorNumber()) own.push_back(id);
    }
    for (const std::int32_t id : own) {
        View* view = Find(id);
        if (!view) continue;
        Engine::Guard("a stream item", [&] {
            MessageInfo info;
            info.timestamp = _client.ServerTimestamp();
            info.sender = player;
            info.view = view;
            info.senderActorNumber = player->ActorNumber();
            List values;
            view->OnWriteStream(values, info);
            if (values.empty()) return;
            Writer writer;
            writer(MessageId::Stream, StreamHeader{0, id, ++view->_lastStream, view->_group});
            writer.WriteList(values);
            if (writer.Size() > MaxStreamSize) throw Engine::ArgumentError("the item is too long to be sent");
            link.Send(writer.Take(), Channel::Unreliable);
        });
    }
}

}  // namespace Realtime
