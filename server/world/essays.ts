/** `speechId` names the talk point that it is written for. */
export const essays = [
  { id: '8101', speechId: '921', essayType: 1, authorId: '108', essay: '您好，欢迎来到云栖江湾。我是您今天的置业顾问，先请您坐下喝杯茶，我想了解一下您这次看房主要是自住还是改善？' },
  { id: '8102', speechId: '921', essayType: 2, authorId: '101', essay: '欢迎您！看您是从滨江那边过来的，路上还顺利吗？我们先到沙盘这边，我用三分钟把整个板块给您讲清楚。' },
  { id: '8103', speechId: '902', essayType: 1, authorId: '108', essay: '从项目步行六分钟就是地铁六号线，三站到钱江新城。您平时上班在哪一带？我给您算一下门到门的时间。' },
]
