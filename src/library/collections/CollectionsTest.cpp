/*
 * Checks the library's collections on small inputs, including the edges: an emptied ring, an empty
 * queue or list, an index past the end and values that occur twice.
 */
#include <gtest/gtest.h>

#include "framework/OrderedMap.h"
#include "library/collections/CircleLinkedList.h"
#include "library/collections/ListExtension.h"
#include "library/collections/PriorityQueue.h"
#include "library/collections/SimpleEnumerable.h"

namespace {

// Once around the ring, forwards and backwards.
std::string Ring(const CircleLinkedList<char>& ring) {
  // Count bounds both loops because the links never end. Walking both ways shows a wrong Previous
  // link as well as a wrong Next.
  std::string text;
  auto* node = ring.headNode();
  for (int i = 0; i < ring.Count(); ++i, node = node->Next) text += node->Value;
  text += '|';
  node = ring.tailNode();
  for (int i = 0; i < ring.Count(); ++i, node = node->Previous) text += node->Value;
  return text;
}

TEST(Collections, ARingStaysClosed) {
  CircleLinkedList<char> ring;
  auto* a = ring.Add('a');
  EXPECT_EQ(a->Next, a);
  ring.InsertNext(a, 'c');
  // Goes between 'a' and the 'c' added before it.
  ring.InsertNext(a, 'b');
  EXPECT_EQ(Ring(ring), "abc|cba");
  // Behind the tail is also before the head, yet 'd' becomes the tail because InsertNext leaves
  // the head alone. InsertPrevious on the head moves it to '0'.
  ring.InsertNext(ring.tailNode(), 'd');
  ring.InsertPrevious(a, '0');
  EXPECT_EQ(Ring(ring), "0abcd|dcba0");
  // Removing both ends leaves "abc", so 'e' has to land behind 'c'.
  ring.Remove(ring.headNode());
  ring.Remove(ring.tailNode());
  ring.Add('e');
  EXPECT_EQ(Ring(ring), "abce|ecba");
  EXPECT_EQ(ring[3]->Value, 'e');
  EXPECT_EQ(ring[4], nullptr);
  while (ring.Count()) ring.Remove(ring.headNode());
  EXPECT_EQ(ring.tailNode(), nullptr);
}

TEST(Collections, QueuesStacksAndViews) {
  PriorityQueue<int> queue;
  // An empty queue gives a default value and doesn't throw, unlike Pop on an empty list below.
  EXPECT_EQ(queue.Dequeue(), 0);
  for (int i : {3, 1, 2, 1}) queue.Enqueue(i);
  std::string drained;
  while (queue.Count()) drained += std::to_string(queue.Dequeue());
  EXPECT_EQ(drained, "1123");

  std::vector<int> list{1, 2, 3};
  // C++ doesn't fix which call runs first, but with three elements either order takes 1 from the
  // front and 3 from the back.
  EXPECT_EQ(ListExtension::Dequeue(list) * 10 + ListExtension::Pop(list), 13);
  ListExtension::Pop(list);
  EXPECT_THROW(ListExtension::Pop(list), std::logic_error);

  SimpleEnumerable<int> rows;
  rows.SetData(3);
  EXPECT_EQ(rows[2], 0);
  EXPECT_THROW(rows[3], std::out_of_range);

  OrderedMap<char, int> map{{'a', 1}, {'b', 2}, {'c', 1}};
  // Both 'a' and 'c' map to 1, and the later entry is found.
  EXPECT_EQ(DictionaryExtensions::FindKeyByValue(map, 1), 'c');
  // Each call removes a single entry, so two succeed and the third finds none.
  EXPECT_TRUE(DictionaryExtensions::RemoveByValue(map, 1));
  EXPECT_TRUE(DictionaryExtensions::RemoveByValue(map, 1));
  EXPECT_FALSE(DictionaryExtensions::RemoveByValue(map, 1));
}

}  // namespace
