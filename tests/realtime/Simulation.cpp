#include "Simulation.h"

namespace Realtime::Testing {

void Simulation::Run(int ms, const std::function<void()>& step) {
    for (const Milliseconds end = now + Milliseconds(ms); now < end;) {
        now += 10;
        while (!_agenda.empty() && _agenda.begin()->first <= now) {
            const auto what = std::move(_agenda.begin()->second);
            _agenda.erase(_agenda.begin());
            what();
        }
        if (now % 100 == 0) hall.Tick(now);
        step();
    }
}

void Simulation::Deliver(ConnectionId connection, bool toServer, Channel channel,
                         std::function<void(Wire&)> arrival) {
    const auto wire = _wires.find(connection);
    if (wire == _wires.end() || wire->second.isDead) return;
    const auto travel = [&] {
        return network.delay + std::uniform_int_distribution(-network.jitter, network.jitter)(_random);
    };
    const auto isLost = [&] { return std::uniform_real_distribution()(_random) < network.loss; };

    Milliseconds at = now + Milliseconds(std::max(travel(), 0));
    if (channel == Channel::Ordered) {
        while (isLost()) at += Milliseconds(3 * network.delay);
        Milliseconds& last = wire->second.lastOrdered[toServer];
        at = last = std::max(at, last);
    } else if (isLost()) {
        return;
    }
    Schedule(at - now, [this, connection, arrival = std::move(arrival)] {
        const auto there = _wires.find(connection);
        if (there != _wires.end() && !there->second.isDead) arrival(there->second);
    });
}

// --- Server side ---

void Simulation::Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) {
    if (channel == Channel::Unreliable) unreliableBytes += receivers.size() * message.size();
    for (const ConnectionId receiver : receivers) {
        Deliver(
            receiver, false, channel,
            [=, this, bytes = Engine::Bytes(message.begin(), message.end())](Wire& wire) {
                wire.line->_packer.Unpack(bytes, now, [&](Engine::Bytes plain) {
                    wire.line->_events.push_back({LinkEvent::Kind::Received, std::move(plain), channel, now});
                });
            });
    }
}

void Simulation::Close(ConnectionId connection, DisconnectCause cause) {
    Deliver(connection, false, Channel::Ordered, [=, this](Wire& wire) {
        wire.line->_events.push_back({LinkEvent::Kind::Closed, {}, Channel::Ordered, now, cause});
        wire.line->_connection = 0;
        wire.isDead = true;
    });
}

// --- Client side ---

void Simulation::Line::Open(const std::string&, std::uint16_t) {
    Abort();
    const ConnectionId connection = _connection = ++_simulation._lastConnection;
    _packer.Reset();
    _simulation._wires[connection] = {this, !_isPlugged};
    _simulation.Deliver(connection, true, Channel::Ordered, [=, this](Wire&) {
        _simulation.Deliver(connection, false, Channel::Ordered, [this](Wire&) {
            _events.push_back({LinkEvent::Kind::Opened, {}, Channel::Ordered, _simulation.now});
        });
        _simulation.hall.Open(connection, "home", _simulation.now, _simulation.packsStreams);
    });
}

void Simulation::Line::Send(Engine::Bytes message, Channel channel) {
    message = _packer.Pack(std::move(message), _simulation.now);
    _simulation.Deliver(_connection, true, channel, [=, this, connection = _connection](Wire&) {
        _simulation.hall.Receive(connection, message, channel, _simulation.now);
    });
}

void Simulation::Line::Close() {
    const auto end = [this, connection = _connection] {
        if (_connection != connection) return;
        _connection = 0;
        _events.push_back({LinkEvent::Kind::Closed, {}, Channel::Ordered, _simulation.now});
    };
    _simulation.Deliver(_connection, true, Channel::Ordered,
                        [this, end, connection = _connection](Wire& wire) {
                            wire.isDead = true;
                            _simulation.hall.Close(connection, _simulation.now);
                            end();
                        });
    _simulation.Schedule(1000, end);
}

void Simulation::Line::Abort() {
    if (_connection != 0) {
        _simulation._wires[_connection].isDead = true;
        _simulation.Schedule(SilenceLimit, [&simulation = _simulation, connection = _connection] {
            simulation.hall.Close(connection, simulation.now);
        });
    }
    _connection = 0;
    _events.clear();
}

void Simulation::Line::Unplug() {
    _isPlugged = false;
    if (_connection == 0) return;
    _simulation._wires[_connection].isDead = true;
    _simulation.Schedule(SilenceLimit, [this, connection = _connection] {
        _simulation.hall.Close(connection, _simulation.now);
        if (_connection != connection) return;
        _connection = 0;
        _events.push_back({LinkEvent::Kind::Closed,
                           {},
                           Channel::Ordered,
                           _simulation.now,
                           DisconnectCause::InternalReceiveException});
    });
}

bool Simulation::Line::Poll(LinkEvent& event) {
    if (_events.empty()) return false;
    event = std::move(_events.front());
    _events.pop_front();
    return true;
}

}  // namespace Realtime::Testing
