/*
 * Brings rewards out one at a time: Give queues them and DoFly opens the box, OpenFinish sends the
 * front one off, and Arrived removes it and starts the next.
 */
#include "tilegame/board/M3TreasureBox.h"

#include "config/tables/MainDataConfigManager.h"
#include "core/audio/AudioManager.h"
#include "engine/time/Animator.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/rules/M3SeatObjects.h"

REGISTER_COMPONENT(M3TreasureBox);

static SpriteName IconOf(int resource) {
    const auto [atlas, image] = MainDataConfigManager::Instance().GetResourceImage(resource);
    return atlas.empty() ? SpriteName() : SpriteName(atlas + "/" + image);
}

void M3TreasureBox::RefreshView(const M3BannerTreasure& treasure) {
    next->sprite = IconOf(treasure.NextReward().id);
}

void M3TreasureBox::Give(int resource, float total) {
    m_SendQueue_.push_back({resource, total});
    if (!m_IsFlying_) DoFly();
}

void M3TreasureBox::DoFly() {
    m_IsFlying_ = true;
    given->sprite = IconOf(m_SendQueue_.front().rid);
    Owner().Get<Animator>()->Play("Open");
    PlaySound("box_open");
}

void M3TreasureBox::OpenFinish() {
    // Hidden may have emptied the queue while the box was opening, and front() needs an entry. The
    // reward stays queued until it arrives.
    if (!m_IsFlying_) return;
    const auto [resource, total] = m_SendQueue_.front();
    M3GameManager::Instance()->TreasureGotFly(given->Owner(), resource, total,
                                              Bound(this, [this, flight = flight_] { Arrived(flight); }));
}

void M3TreasureBox::Arrived(int flight) {
    // If Hidden raised the number from 4 to 5, a late arrival of flight 4 stops here and can't pop
    // a reward of the next use.
    if (flight != flight_) return;
    ++flight_;
    m_IsFlying_ = false;
    m_SendQueue_.pop_front();
    if (!m_SendQueue_.empty()) DoFly();
}

void M3TreasureBox::Hidden() {
    ++flight_;
    m_IsFlying_ = false;
    m_SendQueue_.clear();
}
