/*
 * Keeps payments in one table and moves a payment on by its status: preparing inserts a row with
 * 0, verifying sets 1 once a receipt fits, fulfilling sets 2. These three handlers look a payment
 * up by its id together with the visitor's player, so somebody else's id is answered as if it did
 * not exist. After each write they read the row again and build the answer from it, so the client
 * sees what is stored. The list of unfulfilled payments and the check of subscriptions read the
 * same table.
 */
#include <nlohmann/json.hpp>

#include "GameServer.h"
#include "protocol/error_code.pb.h"
#include "protocol/payment.pb.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

// What a receipt of the local store proves.
struct Proof {
    std::string transaction, product, price;
};
// A receipt is JSON packed three deep: "Payload" is a string that holds JSON, and "json" in there
// is again a string, with the order itself. Each one is taken out as text before it is parsed.
// Broken text or a missing key throws, and both callers catch that as a std::exception.
Proof Read(const std::string& receipt) {
    using Json = nlohmann::json;
    const Json content =
        Json::parse(std::string(Json::parse(std::string(Json::parse(receipt).at("Payload"))).at("json")));
    // All three have to be JSON strings. A price of 4.99 instead of "4.99" throws a type error,
    // and the whole receipt counts as unreadable.
    return {content.at("orderId"), content.at("productId"), content.at("priceInUSD")};
}

// Describe reads these by position, from 0 for the id to 4 for the status, so a change of order
// here needs the same change there.
constexpr const char* columns = "id, transaction_id, product, price, status";

Payment Describe(const Database::Row& row) {
    Payment payment;
    payment.set_payment_id(row.Text(0));
    payment.set_transaction_id(row.Text(1));
    payment.set_product_id(row.Text(2));
    payment.set_price_u_s(row.Text(3));
    // The number is cast as it is, so the 0, 1 and 2 in the statements below have to agree with
    // the values of PaymentStatus.
    payment.set_status(Payment::PaymentStatus(row.Number(4)));
    payment.set_is_test(true);
    return payment;
}

}  // namespace

// What players pay for. A transaction of the store's belongs to one payment, and a payment to one player.
static const Topic payments([](GameServer& server) {
    Database& memory = server.Memory();
    memory.Run(
        "CREATE TABLE IF NOT EXISTS payments (id PRIMARY KEY, player INTEGER, transaction_id, product, "
        "price, "
        "status INTEGER)");
    // It is a local object, so the handlers that outlive this function take a copy of it. The
    // database belongs to the server, and a reference to it is enough.
    const auto find = [&memory](const std::string& id, const Visitor& visitor) {
        return memory.Run(std::string("SELECT ") + columns + " FROM payments WHERE id = ? AND player = ?",
                          {id, std::int64_t(visitor.player)});
    };

    server.On<CPreparePayment, SPreparePayment>(
        [&memory, find](const CPreparePayment& request, SPreparePayment& answer, const Visitor& visitor) {
            if (request.product_id().empty()) return PARAMETER_ERROR;
            const std::string id = GameServer::MadeByChance();
            // Transaction and price stay empty until a receipt has been verified.
            memory.Run("INSERT INTO payments VALUES (?, ?, '', ?, '', 0)",
                       {id, std::int64_t(visitor.player), request.product_id()});
            *answer.mutable_payment() = Describe(find(id, visitor).front());
            return SUCCESS;
        });
    server.On<CVerifyPayment, SVerifyPayment>(
        [&memory, find](const CVerifyPayment& request, SVerifyPayment& answer, const Visitor& visitor) {
            const auto rows = find(request.payment_id(), visitor);
            if (rows.empty()) return PAYMENT_NOT_EXISTS_ERROR;
            const Payment known = Describe(rows.front());
            // Only a fulfilled payment is turned away here. One that is merely verified may be
            // verified again, for a client that never got the first answer.
            if (known.status() == Payment::FULFILLED) return PAYMENT_ALREADY_FULFILLED_ERROR;
            Proof proof;
            try {
                proof = Read(request.receipt());
            } catch (const std::exception&) {
                return PAYMENT_VERIFY_ERROR;
            }
            // Looks through the payments of all players, so one receipt can't pay twice. The
            // payment's own row is left out, or verifying it a second time would fail on its own
            // transaction.
            const bool isOthers = !memory
                                       .Run("SELECT id FROM payments WHERE transaction_id = ? AND id <> ?",
                                            {proof.transaction, request.payment_id()})
                                       .empty();
            // Payments that aren't verified yet hold an empty transaction, so an empty one in a
            // receipt can't count as proof.
            if (isOthers || proof.product != known.product_id() || proof.transaction.empty() ||
                proof.transaction != request.transaction_id())
                return PAYMENT_VERIFY_ERROR;
            memory.Run("UPDATE payments SET transaction_id = ?, price = ?, status = 1 WHERE id = ?",
                       {proof.transaction, proof.price, request.payment_id()});
            *answer.mutable_payment() = Describe(find(request.payment_id(), visitor).front());
            // "known" was read before the update, so this is false the first time a payment is
            // verified and true when it is verified again.
            answer.mutable_payment()->set_is_duplicate(known.status() == Payment::VERIFIED);
            return SUCCESS;
        });
    server.On<CFulfillPayment, SFulfillPayment>(
        [&memory, find](const CFulfillPayment& request, SFulfillPayment& answer, const Visitor& visitor) {
            if (find(request.payment_id(), visitor).empty()) return PAYMENT_NOT_EXISTS_ERROR;
            memory.Run("UPDATE payments SET status = 2 WHERE id = ?", {request.payment_id()});
            *answer.mutable_payment() = Describe(find(request.payment_id(), visitor).front());
            return SUCCESS;
        });
    server.On<CListUnfulfilledPayments, SListUnfulfilledPayments>(
        [&memory](const CListUnfulfilledPayments&, SListUnfulfilledPayments& answer, const Visitor& visitor) {
            // Takes both prepared and verified payments, the oldest first: rowid grows as rows are
            // added.
            for (const auto& row :
                 memory.Run(std::string("SELECT ") + columns +
                                " FROM payments WHERE player = ? AND status < 2 ORDER BY rowid",
                            {std::int64_t(visitor.player)}))
                *answer.add_payments() = Describe(row);
            return SUCCESS;
        });
    server.On<CCheckSubPayments, SCheckSubPayments>(
        [&memory](const CCheckSubPayments& request, SCheckSubPayments& answer, const Visitor& visitor) {
            const auto add = [&answer](const std::string& product, const std::string& transaction) {
                auto& result = *answer.add_subscriptions();
                result.set_product_id(product);
                result.set_transaction_id(transaction);
                result.set_remaining_time(1);
            };
            if (request.receipt().empty()) {  // Whatever the player has.
                for (const auto& row : memory.Run(
                         std::string("SELECT ") + columns + " FROM payments WHERE player = ? AND status = 2",
                         {std::int64_t(visitor.player)}))
                    add(Describe(row).product_id(), Describe(row).transaction_id());
                return SUCCESS;
            }
            Proof proof;
            try {
                proof = Read(request.receipt());
            } catch (const std::exception&) {
                return PAYMENT_VERIFY_ERROR;
            }
            const bool isPaid =
                !memory.Run("SELECT id FROM payments WHERE transaction_id = ?", {proof.transaction}).empty();
            // A receipt that can be read but fits no payment or another product is no error: the
            // list of subscriptions just stays empty.
            if (!isPaid || proof.product != request.product_id()) return SUCCESS;
            add(proof.product, proof.transaction);
            return SUCCESS;
        });
});
